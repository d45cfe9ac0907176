import type {AudioTrack, SubtitleTrack} from 'expo-video'
import type {Languages} from './contract'
import {episodePlayer} from './episodePlayer'

type MediaTrack = AudioTrack | SubtitleTrack

const nameOf = ({name, label, language}: MediaTrack) => name || label || language
/** Compares by value, because each read returns new objects, and only Android sets ids. */
const isSame = (one: MediaTrack, other: MediaTrack) => one.id === other.id && one.language === other.language && nameOf(one) === nameOf(other)

function indexOf(selected: MediaTrack | null, available: MediaTrack[]): number | null {
  const index = selected ? available.findIndex(track => isSame(track, selected)) : -1
  return index < 0 ? null : index
}

function read(): Languages {
  const {availableAudioTracks: sounds, audioTrack, availableSubtitleTracks: subtitles, subtitleTrack} = episodePlayer()
  return {sounds: sounds.map(nameOf), sound: indexOf(audioTrack, sounds), subtitles: subtitles.map(nameOf), subtitle: indexOf(subtitleTrack, subtitles)}
}

export function watchLanguages(report: (languages: Languages) => void) {
  const onChange = () => report(read())
  for (const name of ['availableAudioTracksChange', 'audioTrackChange', 'availableSubtitleTracksChange', 'subtitleTrackChange'] as const) {
    episodePlayer().addListener(name, onChange)
  }
}

export function setLanguage({sound, subtitle}: Partial<Pick<Languages, 'sound' | 'subtitle'>>) {
  const player = episodePlayer()
  if (sound != null) player.audioTrack = player.availableAudioTracks[sound] ?? player.audioTrack
  if (subtitle !== undefined) player.subtitleTrack = (subtitle !== null && player.availableSubtitleTracks[subtitle]) || null
}

import type {AudioTrack, SubtitleTrack} from 'expo-video'
import type {Languages} from './contract'
import {episodePlayer} from './episodePlayer'

type Spoken = AudioTrack | SubtitleTrack

const nameOf = ({name, label, language}: Spoken) => name || label || language
/** Only Android numbers them, and each question is answered with new records. */
const isSame = (one: Spoken, other: Spoken) => one.id === other.id && one.language === other.language && nameOf(one) === nameOf(other)

function placeOf(chosen: Spoken | null, offered: Spoken[]): number | null {
  const place = chosen ? offered.findIndex(track => isSame(track, chosen)) : -1
  return place < 0 ? null : place
}

function read(): Languages {
  const {availableAudioTracks: sounds, audioTrack, availableSubtitleTracks: subtitles, subtitleTrack} = episodePlayer()
  return {sounds: sounds.map(nameOf), sound: placeOf(audioTrack, sounds), subtitles: subtitles.map(nameOf), subtitle: placeOf(subtitleTrack, subtitles)}
}

export function watchLanguages(report: (languages: Languages) => void) {
  const tell = () => report(read())
  for (const name of ['availableAudioTracksChange', 'audioTrackChange', 'availableSubtitleTracksChange', 'subtitleTrackChange'] as const) {
    episodePlayer().addListener(name, tell)
  }
}

export function setLanguage({sound, subtitle}: Partial<Pick<Languages, 'sound' | 'subtitle'>>) {
  const player = episodePlayer()
  if (sound != null) player.audioTrack = player.availableAudioTracks[sound] ?? player.audioTrack
  if (subtitle !== undefined) player.subtitleTrack = (subtitle !== null && player.availableSubtitleTracks[subtitle]) || null
}

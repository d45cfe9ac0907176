import type HlsPlayer from 'hls.js'
import {oncePromise} from '#/platform/async/oncePromise'
import type {Languages, Quality} from './contract'

export type HlsLibrary = typeof HlsPlayer

/** Only who plays a stream needs it. */
export const loadHls = oncePromise(() => import('hls.js').then((library): HlsLibrary => library.default))

/** Told by the address as it was given: that of a stored file hides the ending. */
export const isStream = (address: string, mime = '') => /mpegurl/i.test(mime) || /\.m3u8(?:[?#]|$)/.test(address)

export type StreamEvents = {
  onOpen(): void // the element can be told to play
  onQualities(qualities: Quality[]): void
  onQuality(bandwidth: number): void
  onLanguages?(languages: Languages): void
  onError(message: string): void
}
export type HlsStream = {
  /** Bits per second; at once, or the buffer would play out first. */
  limit(bitsPerSecond: number): void
  setLanguage(o: Partial<Pick<Languages, 'sound' | 'subtitle'>>): void
  close(): void
}

const SECONDS_KEPT_BEHIND = 60

export function openHls(Hls: HlsLibrary, element: HTMLMediaElement, address: string, startSeconds: number, events: StreamEvents): HlsStream {
  const hls = new Hls({startPosition: startSeconds || -1, backBufferLength: SECONDS_KEPT_BEHIND})
  let limit = Number.POSITIVE_INFINITY
  let hasRecovered = false

  const capping = () =>
    Math.max(
      0,
      hls.levels.findLastIndex(({bitrate}) => bitrate <= limit),
    )

  hls.on(Hls.Events.MANIFEST_PARSED, () => {
    hls.autoLevelCapping = capping()
    events.onQualities(hls.levels.map(({bitrate}, uid) => ({uid, bandwidth: bitrate})))
  })
  hls.on(Hls.Events.LEVEL_SWITCHED, (_, {level}) => events.onQuality(hls.levels[level]?.bitrate ?? 0))
  const tellLanguages = () =>
    events.onLanguages?.({
      sounds: hls.audioTracks.map(({name}) => name),
      sound: hls.audioTrack < 0 ? null : hls.audioTrack,
      subtitles: hls.subtitleTracks.map(({name}) => name),
      subtitle: hls.subtitleTrack < 0 ? null : hls.subtitleTrack,
    })
  hls.on(Hls.Events.AUDIO_TRACKS_UPDATED, tellLanguages)
  hls.on(Hls.Events.AUDIO_TRACK_SWITCHING, tellLanguages)
  hls.on(Hls.Events.SUBTITLE_TRACKS_UPDATED, tellLanguages)
  hls.on(Hls.Events.SUBTITLE_TRACK_SWITCH, tellLanguages)
  hls.on(Hls.Events.ERROR, (_, {fatal, type, details}) => {
    if (!fatal) return
    if (type === Hls.ErrorTypes.MEDIA_ERROR && !hasRecovered) {
      hasRecovered = true
      hls.recoverMediaError()
      events.onOpen()
      return
    }
    events.onError(details)
  })
  hls.loadSource(address)
  hls.attachMedia(element)
  events.onOpen()

  return {
    limit(bitsPerSecond) {
      limit = bitsPerSecond
      if (hls.levels.length === 0 || capping() === hls.autoLevelCapping) return
      hls.autoLevelCapping = capping()
      hls.nextLevel = -1
    },
    setLanguage({sound, subtitle}) {
      if (sound != null) hls.audioTrack = sound
      if (subtitle !== undefined) hls.subtitleTrack = subtitle ?? -1
    },
    close: () => hls.destroy(),
  }
}

import type HlsPlayer from 'hls.js'
import {oncePromise} from '#/platform/async/oncePromise'
import type {Languages, Quality} from './contract'

export type HlsLibrary = typeof HlsPlayer

/** Lazy-loaded, because only streams need it. */
export const loadHls = oncePromise(() => import('hls.js').then((library): HlsLibrary => library.default))

/** Needs the original URL: the object URL of a stored file has no extension. */
export const isStream = (address: string, mime = '') => /mpegurl/i.test(mime) || /\.m3u8(?:[?#]|$)/.test(address)

export type StreamEvents = {
  onOpen(): void // the element is ready for `play`
  onQualities(qualities: Quality[]): void
  onQuality(bandwidth: number): void
  onLanguages?(languages: Languages): void
  onError(message: string): void
}
export type HlsStream = {
  /** Bits per second. Takes effect immediately, not after the buffered part. */
  limit(bitsPerSecond: number): void
  setLanguage(o: Partial<Pick<Languages, 'sound' | 'subtitle'>>): void
  close(): void
}

const BACK_BUFFER_SECONDS = 60

export function openHls(Hls: HlsLibrary, element: HTMLMediaElement, address: string, startSeconds: number, events: StreamEvents): HlsStream {
  const hls = new Hls({startPosition: startSeconds || -1, backBufferLength: BACK_BUFFER_SECONDS})
  let limit = Number.POSITIVE_INFINITY
  let hasRecovered = false

  const maxLevel = () =>
    Math.max(
      0,
      hls.levels.findLastIndex(({bitrate}) => bitrate <= limit),
    )

  hls.on(Hls.Events.MANIFEST_PARSED, () => {
    hls.autoLevelCapping = maxLevel()
    events.onQualities(hls.levels.map(({bitrate}, uid) => ({uid, bandwidth: bitrate})))
  })
  hls.on(Hls.Events.LEVEL_SWITCHED, (_, {level}) => events.onQuality(hls.levels[level]?.bitrate ?? 0))
  const reportLanguages = () =>
    events.onLanguages?.({
      sounds: hls.audioTracks.map(({name}) => name),
      sound: hls.audioTrack < 0 ? null : hls.audioTrack,
      subtitles: hls.subtitleTracks.map(({name}) => name),
      subtitle: hls.subtitleTrack < 0 ? null : hls.subtitleTrack,
    })
  hls.on(Hls.Events.AUDIO_TRACKS_UPDATED, reportLanguages)
  hls.on(Hls.Events.AUDIO_TRACK_SWITCHING, reportLanguages)
  hls.on(Hls.Events.SUBTITLE_TRACKS_UPDATED, reportLanguages)
  hls.on(Hls.Events.SUBTITLE_TRACK_SWITCH, reportLanguages)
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
      if (hls.levels.length === 0 || maxLevel() === hls.autoLevelCapping) return
      hls.autoLevelCapping = maxLevel()
      hls.nextLevel = -1
    },
    setLanguage({sound, subtitle}) {
      if (sound != null) hls.audioTrack = sound
      if (subtitle !== undefined) hls.subtitleTrack = subtitle ?? -1
    },
    close: () => hls.destroy(),
  }
}

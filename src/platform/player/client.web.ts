import type {PlayerClient, Quality} from './contract'
import type {HlsStream} from './hlsStream'

// The properties that the application reads and sets on the player directly: its source and the limits of the video quality.

let stream: HlsStream | undefined
let qualities: Quality[] = []
let peakBitsPerSecond = Number.POSITIVE_INFINITY
let target: number | null = null

function limit() {
  const targeted = qualities.find(({uid}) => uid === target)
  stream?.limit(targeted?.bandwidth ?? peakBitsPerSecond)
}

/** The bit rate limit also applies to later streams. The target quality doesn't, because its id belongs to one stream. */
export function limitStream(to: HlsStream | undefined) {
  stream = to
  qualities = []
  target = null
  limit()
}

export function offerQualities(offered: Quality[]) {
  qualities = offered
  limit()
}

export const client: PlayerClient = {
  source: null,
  _playerVersion: {
    get version() {
      return /(?:Chrome|Firefox|Version)\/([\d.]+)/.exec(navigator.userAgent)?.[1] ?? ''
    },
  },
  abr: {
    get preferredPeakBitRate() {
      return peakBitsPerSecond
    },
    set preferredPeakBitRate(bitsPerSecond) {
      peakBitsPerSecond = bitsPerSecond || Number.POSITIVE_INFINITY
      limit()
    },
  },
  get targetVideoQuality() {
    return target
  },
  set targetVideoQuality(uid) {
    target = uid ?? null
    limit()
  },
}

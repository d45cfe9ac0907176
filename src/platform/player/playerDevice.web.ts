import type {Device, PlayerState} from '../devices/contract'
import {createDevice} from '../devices/device'

const WORDS = ['play', 'pause', 'skip-forward', 'skip-back', 'stall', 'fail'] as const

/** Player events that the application doesn't cause: lock screen buttons, an empty buffer, a broken stream. */
export const playerEvents: Partial<Record<(typeof WORDS)[number], () => void>> = {}

export const playerDevice: Device<PlayerState> = createDevice('player', {
  initial: () => ({source: null, headers: '', position: 0, speed: 1, volume: 1, quality: null, mode: 'inline'}),
  transient: ['source', 'headers', 'position', 'speed', 'volume', 'quality', 'mode'],
  controls: () => WORDS.map(word => ({word, press: () => playerEvents[word]?.()})),
})

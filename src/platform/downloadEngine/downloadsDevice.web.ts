import type {Device, DownloadsState} from '../devices/contract'
import {createDevice} from '../devices/device'

export const downloadsEvents: {fail?(): void} = {}

export const downloadsDevice: Device<DownloadsState> = createDevice('downloads', {
  initial: () => ({diskFull: false, memoryFull: false, assets: ''}),
  transient: ['assets'],
  controls: () => [
    {word: 'disk-full', on: downloadsDevice.state.diskFull, press: () => downloadsDevice.set({diskFull: !downloadsDevice.state.diskFull})},
    {word: 'memory-full', on: downloadsDevice.state.memoryFull, press: () => downloadsDevice.set({memoryFull: !downloadsDevice.state.memoryFull})},
    {word: 'fail', press: () => downloadsEvents.fail?.()},
  ],
})

import {within} from '../files/storage'
import type {Storage} from './contract'
import {downloadsDevice, downloadsEvents} from './downloadsDevice'

export const storage: Storage = {
  keepsStreams: true,
  room: () => ({isDiskOK: !downloadsDevice.state.diskFull, isMemoryOK: !downloadsDevice.state.memoryFull}),
  async writeText(path, text) {
    const {parent, name} = await within(path, true)
    const writable = await (await parent.getFileHandle(name, {create: true})).createWritable()
    await writable.write(text)
    await writable.close()
  },
  withLock: async (id, task) => (globalThis.navigator?.locks ? navigator.locks.request(`download ${id}`, task) : task()),
  show: assets => downloadsDevice.set({assets}),
  onFail(cb) {
    downloadsEvents.fail = cb
  },
}

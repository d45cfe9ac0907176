import {File, Paths} from 'expo-file-system'
import {Platform} from 'react-native'
import type {Storage} from './contract'

const MIN_FREE_BYTES = 50_000_000

export const storage: Storage = {
  keepsStreams: Platform.OS === 'android', // iOS can't play a playlist from a file
  room: () => ({isDiskOK: Paths.availableDiskSpace > MIN_FREE_BYTES, isMemoryOK: true}),
  writeText: async (path, text) => new File(`file://${path}`).write(text),
  withLock: (_, task) => task(),
  show: () => undefined,
  onFail: () => undefined,
}

import {File, Paths} from 'expo-file-system'
import {Platform} from 'react-native'
import type {Storage} from './contract'

const LEAST_FREE_BYTES = 50_000_000

export const storage: Storage = {
  keepsStreams: Platform.OS === 'android', // iOS plays no playlist from a file
  room: () => ({isDiskOK: Paths.availableDiskSpace > LEAST_FREE_BYTES, isMemoryOK: true}),
  writeText: async (path, text) => new File(`file://${path}`).write(text),
  alone: (_, work) => work(),
  show: () => undefined,
  onFail: () => undefined,
}

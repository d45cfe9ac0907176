import AsyncStorage from '@react-native-async-storage/async-storage'
import {retryOnce} from '../async/retryOnce'
import type {KeyValue} from './contract'

export const keyValue: KeyValue = {
  read: key => retryOnce(() => AsyncStorage.getItem(key)),
  write: (key, text) => AsyncStorage.setItem(key, text),
  remove: key => AsyncStorage.removeItem(key),
  keys: async () => [...(await AsyncStorage.getAllKeys())],
}

import {getInstallationTimeAsync} from 'expo-application'
import * as SecureStore from 'expo-secure-store'
import {Platform} from 'react-native'
import {retryOnce} from '../async/retryOnce'
import type {ProtectedStore} from './contract'
import {clearForNewInstallation} from './installation'

// Keys may only contain letters, digits, ".", "-" and "_". Other characters are escaped by their code, as in "_3a_".
const systemKey = (key: string) => key.replace(/[^A-Za-z0-9.-]/g, character => `_${character.charCodeAt(0).toString(16)}_`)

// Tokens are also renewed while the phone is locked.
const options = {keychainAccessible: SecureStore.AFTER_FIRST_UNLOCK}

const store: ProtectedStore = {
  read: key => retryOnce(() => SecureStore.getItemAsync(systemKey(key), options)),
  write: (key, text) => SecureStore.setItemAsync(systemKey(key), text, options),
  remove: key => SecureStore.deleteItemAsync(systemKey(key), options),
}

// Android deletes everything with the application.
export const protectedStore = Platform.OS === 'ios' ? clearForNewInstallation(store, getInstallationTimeAsync) : store

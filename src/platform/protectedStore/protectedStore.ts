import {getInstallationTimeAsync} from 'expo-application'
import * as SecureStore from 'expo-secure-store'
import type {ProtectedStore} from './contract'
import {emptyForNewInstallation} from './installation'

// The system's store takes letters, digits, ".", "-" and "_" only; "_" introduces the code of any other character.
const systemKey = (key: string) => key.replace(/[^A-Za-z0-9.-]/g, character => `_${character.charCodeAt(0).toString(16)}_`)

// Tokens are renewed while the phone is locked in a pocket.
const options = {keychainAccessible: SecureStore.AFTER_FIRST_UNLOCK}

const store: ProtectedStore = {
  read: key => SecureStore.getItemAsync(systemKey(key), options),
  write: (key, text) => SecureStore.setItemAsync(systemKey(key), text, options),
  remove: key => SecureStore.deleteItemAsync(systemKey(key), options),
}

export const protectedStore = emptyForNewInstallation(store, getInstallationTimeAsync)

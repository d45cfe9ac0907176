import {getInstallationTimeAsync} from 'expo-application'
import * as SecureStore from 'expo-secure-store'
import {Platform} from 'react-native'
import {timer} from '../timer/timer'
import type {ProtectedStore} from './contract'
import {clearForNewInstallation} from './installation'

// Keys may only contain letters, digits, ".", "-" and "_". Other characters are escaped by their code, as in "_3a_".
const systemKey = (key: string) => key.replace(/[^A-Za-z0-9.-]/g, character => `_${character.charCodeAt(0).toString(16)}_`)

// Tokens are also renewed while the phone is locked.
const options = {keychainAccessible: SecureStore.AFTER_FIRST_UNLOCK}

const RETRY_AFTER_MS = 100

const store: ProtectedStore = {
  // Key stores fail now and then. A user whose record could not be read at startup would have to sign in.
  read(key) {
    const read = () => SecureStore.getItemAsync(systemKey(key), options)
    return read().catch(() => timer.wait(RETRY_AFTER_MS).then(read))
  },
  write: (key, text) => SecureStore.setItemAsync(systemKey(key), text, options),
  remove: key => SecureStore.deleteItemAsync(systemKey(key), options),
}

// Android deletes everything with the application.
export const protectedStore = Platform.OS === 'ios' ? clearForNewInstallation(store, getInstallationTimeAsync) : store

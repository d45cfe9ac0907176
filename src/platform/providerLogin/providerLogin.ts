import type {AppleAuthAndroid} from '@invertase/react-native-apple-authentication'
import {GoogleSignin} from '@react-native-google-signin/google-signin'
import * as appleOnIos from 'expo-apple-authentication'
import {NativeModules} from 'react-native'
import type {AppleLogin, CredentialState, GoogleLogin} from './contract'

export {amazon} from './amazon'

export const google: GoogleLogin = {
  // Android identifies the application by its package name and signature.
  configure: ({androidClientId: _, ...settings}) => GoogleSignin.configure(settings),
  hasPlayServices: () => GoogleSignin.hasPlayServices(),
  async signIn() {
    const {type, data} = await GoogleSignin.signIn()
    if (type === 'cancelled') throw new Error('The log-in was cancelled')
    return {idToken: data.idToken ?? undefined, user: {name: data.user.name ?? '', email: data.user.email}}
  },
  async signOut() {
    await GoogleSignin.signOut()
  },
}

const {FULL_NAME, EMAIL} = appleOnIos.AppleAuthenticationScope

/** Exists on Android only. Uses the native module directly, because the package's JavaScript imports buttons that need another dependency. */
const appleOnAndroid = (): AppleAuthAndroid => NativeModules.RNAppleAuthModuleAndroid

export const apple: AppleLogin = {
  configure({clientId, redirectUri, nonce, state}) {
    const {configure, ResponseType, Scope} = appleOnAndroid()
    configure({clientId, redirectUri, nonce, state, responseType: ResponseType.ALL, scope: Scope.ALL})
  },
  signIn: () => appleOnAndroid().signIn() as ReturnType<AppleLogin['signIn']>,
  async request() {
    const {user, identityToken, fullName} = await appleOnIos.signInAsync({requestedScopes: [FULL_NAME, EMAIL]})
    return {
      user,
      identityToken: identityToken ?? undefined,
      fullName: {givenName: fullName?.givenName ?? '', familyName: fullName?.familyName ?? ''},
    }
  },
  async credentialState(user) {
    const state = await appleOnIos.getCredentialStateAsync(user)
    return appleOnIos.AppleAuthenticationCredentialState[state].toLowerCase() as CredentialState
  },
}

import type {AmazonLogin, AppleLogin, GoogleLogin} from './contract'

const unavailable = async () => {
  throw new Error('This way to sign in is not available')
}

export const google: GoogleLogin = {
  configure: () => undefined,
  hasPlayServices: async () => false,
  signIn: unavailable,
  signOut: async () => undefined,
}

export const apple: AppleLogin = {configure: () => undefined, signIn: unavailable, request: unavailable, credentialState: unavailable}

export const amazon: AmazonLogin = {login: () => undefined, logout: () => undefined, onEvent: () => () => undefined}

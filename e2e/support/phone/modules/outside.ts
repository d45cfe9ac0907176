import type {Phone} from '../phone'
import type {StandIns} from '../standIns'
import {request} from './network'

// Integrations outside of the application: log-ins of identity providers, the share sheet.

const nothing = () => undefined
const events = {addListener: nothing, removeListeners: nothing}

/** Shows a system dialog. Resolves to the button that the user presses. */
export const choose = (phone: Phone, title: string, texts: string[]) =>
  new Promise<string>(resolve => phone.dialogs.push({title, buttons: texts.map(text => ({text, press: () => resolve(text)}))}))

// ---- Log-ins

/** The same accounts as on the back end's log-in pages. */
const ACCOUNTS: Record<string, string> = {'Nora Newcomer': 'nora@example.com', 'Frida Free': 'free@example.com', 'Gail Google': 'google@example.com'}
const CANCELLED = '1001'

async function logIn(phone: Phone, provider: 'Google' | 'SignInWithApple', title: string) {
  phone.cover(true)
  const name = await choose(phone, title, [...Object.keys(ACCOUNTS), 'Cancel'])
  phone.engine.later(() => phone.cover(false), 50) // after the result
  const email = ACCOUNTS[name]
  if (!email) throw Object.assign(new Error('The user has cancelled'), {code: CANCELLED})
  const response = await request(phone, 'http://localhost:4000/test/provider-token', {method: 'POST', body: JSON.stringify({provider, email, name})})
  const {token} = (await response.json()) as {token: string}
  const [givenName = '', familyName = ''] = name.split(' ')
  return {token, name, email, givenName, familyName}
}

const google = (phone: Phone) => ({
  ...events,
  getConstants: () => ({SIGN_IN_CANCELLED: CANCELLED}),
  configure: () => phone.engine.promise(Promise.resolve()),
  playServicesAvailable: () => phone.engine.promise(Promise.resolve(true)),
  signOut: () => phone.engine.promise(Promise.resolve(null)),
  signIn: () =>
    phone.engine.promise(
      logIn(phone, 'Google', 'Sign in with Google').then(({token, ...user}) => ({idToken: token, user: {...user, id: user.email}, scopes: []})),
    ),
})

const appleOnIos = (phone: Phone) =>
  Object.assign(new phone.engine.classes.NativeModule(), {
    requestAsync: () =>
      phone.engine.promise(
        logIn(phone, 'SignInWithApple', 'Sign in with Apple').then(({token, email, givenName, familyName}) => ({
          user: email,
          email,
          identityToken: token,
          authorizationCode: 'code',
          fullName: {givenName, familyName},
        })),
      ),
    getCredentialStateAsync: () => phone.engine.promise(Promise.resolve(1)), // authorized
  })

const appleOnAndroid = (phone: Phone) => ({
  ResponseType: {ALL: 'ALL'},
  Scope: {ALL: 'ALL'},
  configure: nothing,
  signIn: () =>
    phone.engine.promise(
      logIn(phone, 'SignInWithApple', 'Sign in with Apple').then(({token, email, givenName: firstName, familyName: lastName}) => ({
        id_token: token,
        user: {email, name: {firstName, lastName}},
      })),
    ),
})

// ---- Sharing

const sharing = (phone: Phone) =>
  Object.assign(new phone.engine.classes.NativeModule(), {
    shareAsync(address: string) {
      phone.opened.push(address)
      return phone.engine.promise(Promise.resolve())
    },
  })

const storeReview = (phone: Phone) =>
  Object.assign(new phone.engine.classes.NativeModule(), {
    isAvailableAsync: () => phone.engine.promise(Promise.resolve(true)),
    requestReview() {
      phone.opened.push('store:review')
      return phone.engine.promise(Promise.resolve())
    },
  })

export const outside: StandIns = {
  ExpoSharing: sharing,
  ExpoStoreReview: storeReview,
  RNGoogleSignin: google,
  ExpoAppleAuthentication: appleOnIos,
  RNAppleAuthModuleAndroid: appleOnAndroid,
}

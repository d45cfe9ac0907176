import app from '../../../app.json'
import {phone} from '../phone/phone'
import {withEvents} from './amazonEvents'
import type {AppleLogin, GoogleLogin} from './contract'
import {logInWith} from './loginWindow'

let googleClient = {iosClientId: '', webClientId: ''}
let appleClient = {clientId: '', nonce: ''}
const knownToApple = new Set<string>()

export const google: GoogleLogin = {
  configure(o) {
    googleClient = o
  },
  hasPlayServices: async () => true,
  async signIn() {
    // On Android the tokens are issued for the web client.
    const {token, ...user} = await logInWith('google', {client_id: phone.os === 'ios' ? googleClient.iosClientId : googleClient.webClientId})
    return {idToken: token, user}
  },
  signOut: async () => undefined, // the page asks for the account each time
}

const namesOf = (name: string) => {
  const [first = '', ...others] = name.split(' ')
  return {first, last: others.join(' ')}
}

export const apple: AppleLogin = {
  configure(o) {
    appleClient = o
  },
  async signIn() {
    const {token, name} = await logInWith('apple', {client_id: appleClient.clientId, nonce: appleClient.nonce})
    const {first, last} = namesOf(name)
    return {id_token: token, user: {name: {firstName: first, lastName: last}}}
  },
  async request() {
    // On iOS the client id is the bundle identifier.
    const {token, name, email} = await logInWith('apple', {client_id: app.expo.ios.bundleIdentifier})
    const {first, last} = namesOf(name)
    knownToApple.add(email)
    return {user: email, identityToken: token, fullName: {givenName: first, familyName: last}}
  },
  credentialState: async user => (knownToApple.has(user) ? 'authorized' : 'not_found'),
}

export const amazon = withEvents(({clientId}) => logInWith('amazon', {client_id: clientId}))

import type {Off} from '../contract'

export type GoogleLogin = {
  configure(o: {scopes: string[]; offlineAccess: boolean; iosClientId: string; androidClientId: string; webClientId: string}): void
  hasPlayServices(): Promise<boolean>
  signIn(): Promise<{idToken?: string; user: {name: string; email: string}}>
  signOut(): Promise<void>
}

export type AppleLogin = {
  configure(o: {clientId: string; redirectUri: string; responseType: 'all'; scope: 'all'; nonce: string; state: string}): void
  signIn(): Promise<{id_token?: string; user?: {name?: {firstName: string; lastName: string}}}> // Android
  request(): Promise<{user: string; identityToken?: string; fullName?: {givenName: string; familyName: string}}> // iOS
  credentialState(user: string): Promise<string> // iOS
}

export type AmazonLogin = {
  login(): void
  logout(): void
  onEvent(cb: (e: {token?: string; name?: string; email?: string; error?: string}) => void): Off
}

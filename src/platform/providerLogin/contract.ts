import type {Off} from '../contract'

export type GoogleLogin = {
  configure(o: {scopes: string[]; offlineAccess: boolean; iosClientId: string; androidClientId: string; webClientId: string}): void
  hasPlayServices(): Promise<boolean>
  signIn(): Promise<{idToken?: string; user: {name: string; email: string}}>
  signOut(): Promise<void>
}

export type CredentialState = 'authorized' | 'revoked' | 'not_found' | 'transferred'

export type AppleLogin = {
  configure(o: {clientId: string; redirectUri: string; responseType: 'all'; scope: 'all'; nonce: string; state: string}): void // Android
  signIn(): Promise<{id_token?: string; user?: {name?: {firstName: string; lastName: string}}}> // Android
  request(): Promise<{user: string; identityToken?: string; fullName?: {givenName: string; familyName: string}}> // iOS
  credentialState(user: string): Promise<CredentialState> // iOS
}

export type AmazonAccount = {token: string; name?: string; email?: string}
export type AmazonSettings = {clientId: string; redirectUri: string}

export type AmazonLogin = {
  configure(o: AmazonSettings): void
  login(): void // ends with one event, also after an error
  logout(): void
  onEvent(cb: (e: Partial<AmazonAccount> & {error?: string}) => void): Off
}

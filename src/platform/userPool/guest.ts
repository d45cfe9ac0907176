import {serverNow} from '../clock/clock'
import type {PoolSettings} from './contract'
import {callIdentityPool, isTransient, regionOf} from './service'
import {signedHeaders} from './signature'
import {tokenStorage} from './tokenStorage'

type Keys = {AccessKeyId: string; SecretKey: string; SessionToken: string; Expiration: number}

const RENEWAL_AHEAD_S = 60
const IDENTITY = 'identityId'

let keys: Keys | undefined

async function guestKeys(settings: Partial<PoolSettings>): Promise<Keys> {
  if (keys && keys.Expiration - RENEWAL_AHEAD_S > serverNow() / 1000) return keys
  const known = await tokenStorage.getItem(IDENTITY).catch(() => null)
  const IdentityId = known ?? (await callIdentityPool<{IdentityId: string}>(settings, 'GetId', {IdentityPoolId: settings.identityPoolId})).IdentityId
  try {
    keys = (await callIdentityPool<{Credentials: Keys}>(settings, 'GetCredentialsForIdentity', {IdentityId})).Credentials
  } catch (error) {
    // The service may no longer know the identity: the next attempt requests a new one.
    if (known && !isTransient(error)) await tokenStorage.removeItem(IDENTITY)
    throw error
  }
  await tokenStorage.setItem(IDENTITY, IdentityId)
  return keys
}

export async function guestHeaders(settings: Partial<PoolSettings>, url: string, body: string): Promise<Record<string, string>> {
  const {AccessKeyId, SecretKey, SessionToken} = await guestKeys(settings)
  const signer = {accessKeyId: AccessKeyId, secretAccessKey: SecretKey, sessionToken: SessionToken, region: regionOf(settings), service: 'appsync'}
  return signedHeaders(url, body, signer)
}

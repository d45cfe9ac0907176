import type {PoolSettings} from './contract'
import {askIdentityPool, regionOf} from './service'
import {tokenStorage} from './tokenStorage'

type Keys = {AccessKeyId: string; SecretKey: string; SessionToken: string; Expiration: number}

const RENEWAL_AHEAD_S = 60
const IDENTITY = 'identityId'

let keys: Keys | undefined

async function guestKeys(settings: Partial<PoolSettings>): Promise<Keys> {
  if (keys && keys.Expiration - RENEWAL_AHEAD_S > Date.now() / 1000) return keys
  const known = await tokenStorage.getItem(IDENTITY)
  const IdentityId = known ?? (await askIdentityPool<{IdentityId: string}>(settings, 'GetId', {IdentityPoolId: settings.identityPoolId})).IdentityId
  try {
    keys = (await askIdentityPool<{Credentials: Keys}>(settings, 'GetCredentialsForIdentity', {IdentityId})).Credentials
  } catch (failure) {
    // The service may have forgotten the device: the next attempt introduces it anew.
    if (known && (failure as {code: string}).code !== 'NetworkError') await tokenStorage.removeItem(IDENTITY)
    throw failure
  }
  await tokenStorage.setItem(IDENTITY, IdentityId)
  return keys
}

/** The signer is fetched with the first question of a guest: whoever is signed in needs none. */
export async function guestHeaders(settings: Partial<PoolSettings>, url: string, body: string): Promise<Record<string, string>> {
  const [{signRequest}, {AccessKeyId, SecretKey, SessionToken}] = await Promise.all([
    import('@aws-amplify/core/internals/aws-client-utils'),
    guestKeys(settings),
  ])
  const request = {method: 'POST', url: new URL(url), headers: {'content-type': 'application/json'}, body}
  const credentials = {accessKeyId: AccessKeyId, secretAccessKey: SecretKey, sessionToken: SessionToken}
  const {host: _, ...headers} = signRequest(request, {credentials, signingRegion: regionOf(settings), signingService: 'appsync'}).headers
  return headers
}

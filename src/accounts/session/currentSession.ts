import {info} from '#/core/logger/logger'
import type {PoolSession} from '#/platform/userPool/contract'
import {userPool} from '#/platform/userPool/userPool'

/** Rejects with the user pool's own errors: "No current user", or a network error. */
export async function currentSession(): Promise<PoolSession> {
  const session = await userPool.currentSession()
  const {userPoolWebClientId, userPoolId, identityPoolId} = userPool.settings()
  info('current auth session info', {userPoolWebClientId, userPoolId, identityPoolId})
  return session
}

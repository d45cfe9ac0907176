import {info} from '#/core/logger/logger'
import type {PoolSession} from '#/platform/userPool/contract'
import {userPool} from '#/platform/userPool/userPool'

/** Rejects as the pool does: with the text "No current user", or a network failure. */
export async function currentSession(): Promise<PoolSession> {
  const session = await userPool.currentSession()
  const {userPoolWebClientId, userPoolId, identityPoolId} = userPool.settings()
  info('current auth session info', {userPoolWebClientId, userPoolId, identityPoolId})
  return session
}

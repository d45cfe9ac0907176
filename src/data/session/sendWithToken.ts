import {withTimeout} from '#/core/timeout'
import {hasPassed, steadyNow} from '#/platform/clock/clock'
import {renewTokens, watchSignOut} from './currentUser'
import {moduleState} from './signOutHooks'

/** If `getToken` takes this long, it was trying to renew the token over a dead connection. */
const LONG_RENEWAL_MS = 10_000

type GetToken = () => Promise<string | undefined>

const RENEWAL_INTERVAL_MS = 60_000
const renewedAt = moduleState('user', () => 0)

async function getNewerToken(rejected: string, getToken: GetToken): Promise<string | undefined> {
  const current = await getToken()
  if (current !== rejected) return current // renewed since the request was sent
  // If the server rejects new tokens too, renewing them again won't help.
  if (!rejected || !hasPassed(RENEWAL_INTERVAL_MS, renewedAt.value) || !(await renewTokens())) return undefined
  renewedAt.value = Date.now()
  return getToken()
}

/**
 * Sends a request with the user's token. After a 401 response it renews the token and retries once: a phone with a wrong clock cannot tell
 * that a token has expired.
 */
export async function sendWithToken(getToken: GetToken, send: (token: string) => Promise<Response>): Promise<Response> {
  const hasSignedOut = watchSignOut()
  const startedAt = steadyNow()
  const token = (await withTimeout(getToken())) ?? ''
  // Without a token the response would be a 401, and the renewal would take just as long again.
  if (!token && steadyNow() - startedAt > LONG_RENEWAL_MS) throw new Error('The tokens could not be renewed')
  const response = await send(token)
  if (response.status !== 401) return response
  const newToken = await getNewerToken(token, getToken)
  return newToken && !hasSignedOut() ? send(newToken) : response
}

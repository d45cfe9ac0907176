import {withTimeout} from '#/core/timeout'
import {steadyNow} from '#/platform/clock/clock'
import {renewTokens, watchSignOut} from './currentUser'

/** If `getToken` takes this long, it was trying to renew the token over a dead connection. */
const LONG_RENEWAL_MS = 10_000

type GetToken = () => Promise<string | undefined>

const renewals = new Map<string, Promise<string | undefined>>()

async function renew(rejected: string, getToken: GetToken): Promise<string | undefined> {
  const current = await getToken()
  if (current !== rejected) return current // renewed since the request was sent
  return rejected && (await renewTokens()) ? getToken() : undefined
}

/** Requests that were rejected with the same token share one renewal. */
function renewOnce(rejected: string, getToken: GetToken): Promise<string | undefined> {
  const renewal = renewals.get(rejected) ?? renew(rejected, getToken).finally(() => renewals.delete(rejected))
  renewals.set(rejected, renewal)
  return renewal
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
  const newToken = await renewOnce(token, getToken)
  return newToken && !hasSignedOut() ? send(newToken) : response
}

import {withTimeout} from '#/core/timeout'
import {steadyNow} from '#/platform/clock/clock'
import {renewTokens, watchSignOut} from './currentUser'

/** A token that takes so long is being renewed, over a connection that stays silent. */
const LONG_RENEWAL_MS = 10_000

type GetToken = () => Promise<string | undefined>

const replacements = new Map<string, Promise<string | undefined>>()

async function replace(refused: string, getToken: GetToken): Promise<string | undefined> {
  const current = await getToken()
  if (current !== refused) return current // renewed since the request was sent
  return refused && (await renewTokens()) ? getToken() : undefined
}

/** Requests that are refused with the same token share a renewal. */
function replaceOnce(refused: string, getToken: GetToken): Promise<string | undefined> {
  const replacement = replacements.get(refused) ?? replace(refused, getToken).finally(() => replacements.delete(refused))
  replacements.set(refused, replacement)
  return replacement
}

/**
 * Sends a request with the listener's token. When the server refuses that, it is sent once more with a new one: a phone whose clock was
 * wrong cannot tell when a token has expired.
 */
export async function sendWithToken(getToken: GetToken, send: (token: string) => Promise<Response>): Promise<Response> {
  const hasLeft = watchSignOut()
  const askedAt = steadyNow()
  const token = (await withTimeout(getToken())) ?? ''
  // The caller has waited long enough, and would wait as long again.
  if (!token && steadyNow() - askedAt > LONG_RENEWAL_MS) throw new Error('The tokens could not be renewed')
  const response = await send(token)
  if (response.status !== 401) return response
  const newToken = await replaceOnce(token, getToken)
  return newToken && !hasLeft() ? send(newToken) : response
}

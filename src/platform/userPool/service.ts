import {steadyNow} from '../clock/clock'
import {fetchWithStallTimeout} from '../network/fetchWithStallTimeout'
import {timer} from '../timer/timer'
import type {PoolSettings} from './contract'

type Settings = Partial<PoolSettings>

export const regionOf = ({userPoolId = ''}: Settings): string => userPoolId.split('_')[0] ?? ''

type Failure = {
  code: string
  /** The service was busy or unreachable, so a retry may succeed. */
  isTransient?: boolean
}
const createError = (message: string, details: Failure) => Object.assign(new Error(message), details)
const networkError = (message: string) => createError(message, {code: 'NetworkError', isTransient: true})

export const isTransient = (error: unknown): boolean => Boolean((error as Partial<Failure> | null)?.isTransient)

const BUSY = ['TooManyRequestsException', 'ThrottlingException']
const isBusy = (status: number, code: string) => status >= 500 || status === 429 || BUSY.includes(code)

/** "com.amazonaws.service#CodeException" in the body, or "CodeException:http://..." in the header. */
const plainCode = (text: string): string => text.split(/[:,]/, 1)[0]?.split('#').at(-1) ?? ''

/** Errors have the service's `code`, or "NetworkError". A stall timeout aborts the request, so no stale response can follow. */
async function call<Result>(address: string, target: string, body: object): Promise<Result> {
  const response = await fetchWithStallTimeout(address, {
    method: 'POST',
    headers: {'Content-Type': 'application/x-amz-json-1.1', 'X-Amz-Target': target},
    body: JSON.stringify(body),
  }).catch(error => {
    throw networkError((error as Error).message)
  })
  const result = (await response.json().catch(() => {
    throw networkError('Something else than the service has answered')
  })) as Result & {__type?: string; message?: string}
  if (response.ok) return result
  const code = plainCode(result.__type ?? response.headers.get('x-amzn-errortype') ?? 'UnknownError')
  throw createError(result.message ?? '', {code, isTransient: isBusy(response.status, code)})
}

/**
 * Operations that are safe to retry, although the first request may have succeeded. Not safe: a sign-in counts wrong passwords and uses up
 * codes, a sign-up would find its own account, and a new phone number is sent a message each time.
 */
const SAFE_TO_RETRY = ['GetUser', 'GetTokensFromRefreshToken', 'RevokeToken', 'GetId', 'GetCredentialsForIdentity']
const RETRY_DELAYS_MS = [300, 900]
/** No retry after a slow failure: callers wait only a few seconds and then retry themselves. */
const RETRY_WITHIN_MS = 3000

async function callWithRetry<Result>(address: string, service: string, operation: string, body: object): Promise<Result> {
  const startedAt = steadyNow()
  const delays = SAFE_TO_RETRY.includes(operation) ? [...RETRY_DELAYS_MS] : []
  for (;;) {
    try {
      return await call<Result>(address, `${service}.${operation}`, body)
    } catch (error) {
      const delay = delays.shift()
      if (!delay || !isTransient(error) || steadyNow() - startedAt > RETRY_WITHIN_MS) throw error
      await timer.wait(delay)
    }
  }
}

export const callUserPool = <Result>(settings: Settings, operation: string, body: object): Promise<Result> =>
  callWithRetry(settings.userPoolEndpoint || `https://cognito-idp.${regionOf(settings)}.amazonaws.com/`, 'AWSCognitoIdentityProviderService', operation, body)

/** The identity pool issues guest credentials, for requests without a signed-in user. */
export const callIdentityPool = <Result>(settings: Settings, operation: string, body: object): Promise<Result> =>
  callWithRetry(settings.identityPoolEndpoint || `https://cognito-identity.${regionOf(settings)}.amazonaws.com/`, 'AWSCognitoIdentityService', operation, body)

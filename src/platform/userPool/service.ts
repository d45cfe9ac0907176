import {steadyNow} from '../clock/clock'
import {fetchWithStallTimeout} from '../network/fetchWithStallTimeout'
import type {PoolSettings} from './contract'

type Settings = Partial<PoolSettings>

export const regionOf = ({userPoolId = ''}: Settings): string => userPoolId.split('_')[0] ?? ''

type Failure = {
  code: string
  /** The service was busy or out of reach: the same request may succeed a moment later. */
  isPassing?: boolean
}
const failed = (message: string, failure: Failure) => Object.assign(new Error(message), failure)
const lost = (message: string) => failed(message, {code: 'NetworkError', isPassing: true})

export const isPassing = (failure: unknown): boolean => Boolean((failure as Partial<Failure> | null)?.isPassing)

const BUSY = ['TooManyRequestsException', 'ThrottlingException']
const isBusy = (status: number, code: string) => status >= 500 || status === 429 || BUSY.includes(code)

/** "com.amazonaws.service#CodeException" in the body, or "CodeException:http://..." in the header. */
const plainCode = (text: string): string => text.split(/[:,]/, 1)[0]?.split('#').at(-1) ?? ''

/** Silence ends the call itself, so nothing comes once everybody has stopped waiting. Failures carry the service's `code`, or "NetworkError". */
async function call<Answer>(address: string, target: string, body: object): Promise<Answer> {
  const response = await fetchWithStallTimeout(address, {
    method: 'POST',
    headers: {'Content-Type': 'application/x-amz-json-1.1', 'X-Amz-Target': target},
    body: JSON.stringify(body),
  }).catch(failure => {
    throw lost((failure as Error).message)
  })
  const answer = (await response.json().catch(() => {
    throw lost('Something else than the service has answered')
  })) as Answer & {__type?: string; message?: string}
  if (response.ok) return answer
  const code = plainCode(answer.__type ?? response.headers.get('x-amzn-errortype') ?? 'UnknownError')
  throw failed(answer.message ?? '', {code, isPassing: isBusy(response.status, code)})
}

/**
 * What may be asked for twice, since the first request may have arrived. A sign-in counts wrong passwords and uses up codes, a sign-up
 * would find its own account, and a new phone number is sent a message: these are never repeated.
 */
const REPEATABLE = ['GetUser', 'GetTokensFromRefreshToken', 'RevokeToken', 'GetId', 'GetCredentialsForIdentity']
const PAUSES_MS = [300, 900]
/** Callers wait for a few seconds: after a slow failure they ask again themselves. */
const REPEATED_WITHIN_MS = 3000

async function ask<Answer>(address: string, service: string, operation: string, body: object): Promise<Answer> {
  const begunAt = steadyNow()
  const pauses = REPEATABLE.includes(operation) ? [...PAUSES_MS] : []
  for (;;) {
    try {
      return await call<Answer>(address, `${service}.${operation}`, body)
    } catch (failure) {
      const pause = pauses.shift()
      if (!pause || !isPassing(failure) || steadyNow() - begunAt > REPEATED_WITHIN_MS) throw failure
      await new Promise(resolve => setTimeout(resolve, pause))
    }
  }
}

export const askService = <Answer>(settings: Settings, operation: string, body: object): Promise<Answer> =>
  ask(settings.userPoolEndpoint || `https://cognito-idp.${regionOf(settings)}.amazonaws.com/`, 'AWSCognitoIdentityProviderService', operation, body)

/** The service that lets guests ask for what works before anybody is signed in. */
export const askIdentityPool = <Answer>(settings: Settings, operation: string, body: object): Promise<Answer> =>
  ask(settings.identityPoolEndpoint || `https://cognito-identity.${regionOf(settings)}.amazonaws.com/`, 'AWSCognitoIdentityService', operation, body)

import {patientFetch} from '../network/patientFetch'
import type {PoolSettings} from './contract'

type Settings = Partial<PoolSettings>

export const regionOf = ({userPoolId = ''}: Settings): string => userPoolId.split('_')[0] ?? ''

const failed = (code: string, message: string) => Object.assign(new Error(message), {code})

/** Silence ends the call itself, so nothing comes once everybody has stopped waiting. Failures carry the service's `code`, or "NetworkError". */
async function call<Answer>(address: string, target: string, body: object): Promise<Answer> {
  const response = await patientFetch(address, {
    method: 'POST',
    headers: {'Content-Type': 'application/x-amz-json-1.1', 'X-Amz-Target': target},
    body: JSON.stringify(body),
  }).catch(failure => {
    throw failed('NetworkError', (failure as Error).message)
  })
  const answer = (await response.json().catch(() => {
    throw failed('NetworkError', 'Something else than the service has answered')
  })) as Answer & {__type?: string; message?: string}
  if (response.ok) return answer
  const {__type = 'UnknownError', message = ''} = answer
  throw failed(__type.slice(__type.indexOf('#') + 1), message)
}

export const askService = <Answer>(settings: Settings, operation: string, body: object): Promise<Answer> =>
  call(settings.userPoolEndpoint || `https://cognito-idp.${regionOf(settings)}.amazonaws.com/`, `AWSCognitoIdentityProviderService.${operation}`, body)

/** The service that lets guests ask for what works before anybody is signed in. */
export const askIdentityPool = <Answer>(settings: Settings, operation: string, body: object): Promise<Answer> =>
  call(settings.identityPoolEndpoint || `https://cognito-identity.${regionOf(settings)}.amazonaws.com/`, `AWSCognitoIdentityService.${operation}`, body)

import type {PoolSettings} from './contract'

export const regionOf = ({userPoolId = ''}: Partial<PoolSettings>): string => userPoolId.split('_')[0] ?? ''

/** One plain call to the user pool's service, for what needs neither signature nor renewal. */
export const askService = (settings: Partial<PoolSettings>, operation: string, body: object): Promise<Response> =>
  fetch(settings.userPoolEndpoint || `https://cognito-idp.${regionOf(settings)}.amazonaws.com/`, {
    method: 'POST',
    headers: {'Content-Type': 'application/x-amz-json-1.1', 'X-Amz-Target': `AWSCognitoIdentityProviderService.${operation}`},
    body: JSON.stringify(body),
  })

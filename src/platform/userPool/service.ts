import type {PoolSettings} from './contract'

/** One plain call to the user pool's service, for what needs neither signature nor renewal. */
export function askService({userPoolId = '', userPoolEndpoint}: Partial<PoolSettings>, operation: string, body: object): Promise<Response> {
  return fetch(userPoolEndpoint || `https://cognito-idp.${userPoolId.split('_')[0]}.amazonaws.com/`, {
    method: 'POST',
    headers: {'Content-Type': 'application/x-amz-json-1.1', 'X-Amz-Target': `AWSCognitoIdentityProviderService.${operation}`},
    body: JSON.stringify(body),
  })
}

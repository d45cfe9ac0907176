import {vi} from 'vitest'

type ResponseBody = object | Promise<object>

const base64url = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url')
const refusal = {__type: 'NotAuthorizedException', message: 'Refused'}

/** Fakes the service of the user pool. Its tokens contain the user and the expiry, but no valid signature. */
export function fakeUserPool({clockAheadSeconds = 0, tokenSeconds = 3600} = {}) {
  let renewals = 0
  const tokens = (username: string) => {
    const iat = Math.floor(Date.now() / 1000) + clockAheadSeconds
    const token = (claims: object) => [{alg: 'none'}, {iat, exp: iat + tokenSeconds, ...claims}, {n: renewals++}].map(base64url).join('.')
    return {
      AuthenticationResult: {
        AccessToken: token({username, origin_jti: 'o'}),
        IdToken: token({'cognito:username': username, sub: username, email: `${username}@example.com`}),
        RefreshToken: `refresh-${username}`,
      },
    }
  }
  const service = {
    tokens,
    /** Replace an operation to change its response. */
    operations: {
      InitiateAuth: ({AuthFlow, AuthParameters: {USERNAME, PASSWORD}}) => {
        if (AuthFlow === 'CUSTOM_AUTH') return {ChallengeName: 'CUSTOM_CHALLENGE', Session: 'session'}
        return PASSWORD === 'right' ? tokens(USERNAME) : refusal
      },
      RespondToAuthChallenge: ({ChallengeResponses: {USERNAME, ANSWER}}) => (ANSWER === 'right' ? tokens(USERNAME) : refusal),
      GetTokensFromRefreshToken: ({RefreshToken}) => tokens(RefreshToken.replace('refresh-', '')),
      GetUser: () => ({Username: 'any', UserAttributes: [{Name: 'name', Value: 'From the service'}]}),
      RevokeToken: () => ({}),
      // biome-ignore lint/suspicious/noExplicitAny: the service's own request bodies
    } as Record<string, (body: any) => ResponseBody>,
    refusal,
    /** Delays an operation until the returned function is called with the response. */
    hold(operation: string) {
      let release: (response: object) => void = () => undefined
      const held = new Promise<object>(resolve => {
        release = resolve
      })
      service.operations[operation] = () => held
      return release
    },
  }
  vi.stubGlobal('fetch', async (_url: unknown, {headers: sent, body}: {headers: Record<string, string>; body: string}) => {
    const target = Object.entries(sent).find(([name]) => name.toLowerCase() === 'x-amz-target')?.[1] ?? ''
    const response = await service.operations[target.split('.')[1] ?? '']?.(JSON.parse(body))
    const headers = {date: new Date(Date.now() + clockAheadSeconds * 1000).toUTCString()}
    return new Response(JSON.stringify(response), {status: response && '__type' in response ? 400 : 200, headers})
  })
  return service
}

export const poolSettings = {
  userPoolId: 'us-west-2_Test',
  userPoolWebClientId: 'client',
  identityPoolId: 'us-west-2:pool',
  userPoolEndpoint: 'http://pool.test/',
}

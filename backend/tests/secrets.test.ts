/*
 * Uses each way of signing in and linking accounts once, collects the secrets that occur, and then
 * searches the server's request log and its printed output for them. The steps build on each
 * other: a provider token is exchanged for a code, the code answers a sign-in challenge, and a
 * second provider token and an authorization code come from linking accounts. The search must come
 * last, after all the secrets have been used.
 */
import {afterAll, beforeAll, expect, it} from 'vitest'
import {Backend, PASSWORD, type Tokens} from './support.ts'

const backend = new Backend()
beforeAll(() => backend.start())
afterAll(() => backend.end())

const ClientId = process.env.EXPO_PUBLIC_USER_POOL_CLIENT_ID

it('logs no password, token, code or credential', async () => {
  const {IdToken, AccessToken, RefreshToken} = await backend.signIn('free@example.com')
  const guest = await backend.guest()
  const providerToken = async (email: string) =>
    (await (await backend.send('/test/provider-token', {body: {provider: 'Google', email}})).json()).token as string

  const known = await providerToken('google@example.com')
  const exchange = 'query Swap($provider: IdentityProvider!, $token: String!) {federatedTokenSignIn(provider: $provider, token: $token) {code user}}'
  const {data} = await backend.graphql<{federatedTokenSignIn: {code: string; user: string}}>(exchange, {provider: 'Google', token: known}, guest)
  // The fallbacks satisfy the types if the exchange fails. In that case the sign-in below has no
  // valid code, and its assertion reports the problem.
  const {code = '', user} = data?.federatedTokenSignIn ?? {}
  const initiated = await backend.pool<{Session: string}>('InitiateAuth', {AuthFlow: 'CUSTOM_AUTH', ClientId, AuthParameters: {USERNAME: user}})
  const challenge = {ChallengeName: 'CUSTOM_CHALLENGE', ClientId, Session: initiated.Session, ChallengeResponses: {USERNAME: user, ANSWER: code}}
  const signedIn = await backend.pool<{AuthenticationResult?: Tokens}>('RespondToAuthChallenge', challenge)
  expect(signedIn.AuthenticationResult).toBeDefined()
  // The identical answer is refused the second time, so a code cannot be replayed.
  expect(await backend.pool('RespondToAuthChallenge', challenge)).toMatchObject({__type: 'NotAuthorizedException'})

  const linked = await providerToken('frida@example.com')
  const link = 'mutation Link($token: String!) {linkFederatedIdentity(provider: Google, federatedIdToken: $token) {status}}'
  expect((await backend.graphql(link, {token: linked}, IdToken)).data).toEqual({linkFederatedIdentity: {status: 'LINKED'}})

  const form = new URLSearchParams({client_id: 'assistant-local', redirect_uri: 'http://localhost:4000/assistant/callback', state: 's', scope: 'all'})
  const {authCode} = await (
    await fetch(`${backend.address}/rest/oauth2/auth`, {method: 'POST', body: form, headers: {authorization: `Bearer ${IdToken}`}})
  ).json()
  expect(authCode).toBeTruthy()
  // This request carries the code in its URL, so a log that copied whole URLs would expose it.
  await backend.send(`/assistant/callback?code=${authCode}&state=s&source=app`)

  const log = await (await backend.send('/test/requests')).text()
  // Proves that the log has recorded these requests. Otherwise an empty log would pass the search
  // below.
  expect(log).toContain('userpool.RespondToAuthChallenge')
  // Signing an empty body is just a way to get the guest's session token, which is one of the
  // signed headers.
  const signed = await guest('')
  for (const secret of [PASSWORD, IdToken, AccessToken, RefreshToken, String(signed['x-amz-security-token']), known, linked, code, authCode]) {
    const leaks = [log, backend.output].filter(text => text.includes(secret))
    // The secret is part of both arrays so that a failure shows which one was found.
    expect([secret, leaks.length]).toEqual([secret, 0])
  }
})

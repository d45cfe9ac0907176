/*
 * Checks who may do what, against a running back end: access to other users' records, guest and
 * signed-in fields, token and signature checks, refresh token rotation, password throttling and
 * the guard of the test controls. All tests share one back end and the tokens of one signed-in
 * user, so what a test changes on the server is still there for the next. Users are prepared and
 * inspected through the test controls.
 */
import {createPrivateKey, generateKeyPairSync, sign} from 'node:crypto'
import {afterAll, beforeAll, expect, it} from 'vitest'
import {Backend, FREE, PLUS, type Tokens} from './support.ts'

const backend = new Backend()
let free: Tokens
beforeAll(async () => {
  await backend.start()
  free = await backend.signIn('free@example.com')
})
afterAll(() => backend.end())

/**
 * The filter form of a user id, for fields that take a condition instead of a plain id.
 */
const eq = `{eq: "${PLUS}"}`
const status = 'status: active, seriesID: "1001"'

// Every field and input that takes a user id, with the id of another user.
const OTHERS = [
  `{getCustomer(id: "${PLUS}") {id}}`,
  `{getAccountSetting(id: "${PLUS}") {id}}`,
  `{getFavorite(id: "${PLUS}-1001") {id}}`,
  `{getListenerStats(user: "${PLUS}") {eoy {totalMinutesListened}}}`,
  `{getFederatedIdentitiesByUser(user: "${PLUS}") {items {id}}}`,
  `{favoritesByUser(user: "${PLUS}") {items {id}}}`,
  `{listeningHistoryByUser(user: "${PLUS}") {items {id}}}`,
  `{listeningHistoryByUserAndEpisode(user: "${PLUS}") {items {id}}}`,
  `{listeningHistoryByUserAndSeries(user: "${PLUS}") {items {id}}}`,
  `{getEpisode(id: "1001001") {listeningHistory(user: ${eq}) {items {id}}}}`,
  `{getEpisode(id: "1001001") {listeningHistory(user: {beginsWith: "0000"}) {items {id}}}}`,
  `{getEpisode(id: "1001001") {listeningHistory(user: {between: ["${FREE}", "${PLUS}"]}) {items {id}}}}`,
  `{getSeries(id: "1001") {favorites(userStatus: {eq: {user: "${PLUS}"}}) {items {id}}}}`,
  `{favoritesByUser {items {series {episodes {items {...history}}}}}} fragment history on Episode {listeningHistory(user: ${eq}) {items {id}}}`,
  `mutation {setListeningHistories(input: {items: [{id: "${PLUS}-1001001", episodeID: 1001001, seriesID: 1001, percentageCompleted: 1}]}) {nextToken}}`,
  `mutation {createFavorite(input: {id: "${FREE}-1020", user: "${PLUS}", ${status}}) {id}}`,
  `mutation {createFavorite(input: {id: "${PLUS}-1020", user: "${FREE}", ${status}}) {id}}`,
  `mutation {updateFavorite(input: {id: "${PLUS}-1001", status: inactive}) {id}}`,
  `mutation {createNewEpisodeAlert(input: {id: "${PLUS}-1001", user: "${FREE}", ${status}}) {id}}`,
  `mutation {updateNewEpisodeAlert(input: {id: "${PLUS}-1001", status: inactive}) {id}}`,
  `mutation {updateAccountSetting(input: {id: "${PLUS}", adOptOut: true}) {id}}`,
  `mutation {createAccountDeletionRequest(input: {user: "${PLUS}", source: web}) {id}}`,
  `mutation {deleteFederatedIdentity(input: {id: "${PLUS}-Google"}) {id}}`,
  // An id that starts with the caller's id, but is another one.
  `{getCustomer(id: "${FREE}0") {id}}`,
  // The first field is allowed, but must not run either.
  `mutation {updateAccountSetting(input: {id: "${FREE}", adOptOut: true}) {id} createAccountDeletionRequest(input: {user: "${PLUS}", source: web}) {id}}`,
]

it('rejects every operation with the id of another user, without changing anything', async () => {
  // Reads both accounts with all their records, so the comparison at the end shows a write to
  // either the caller or the other user.
  const stored = async () => Promise.all(['free', 'plus'].map(async name => (await backend.send(`/test/users/${name}@example.com`)).json()))
  const before = await stored()
  for (const query of OTHERS) {
    const {data, errors} = await backend.graphql(query, {}, free.IdToken)
    const refusal = {errorType: 'Unauthorized', message: expect.stringMatching(/^Not Authorized to access \w+ on type \w+$/)}
    // The query is part of both sides only so that a failure shows which one it was. Null data
    // means that no field of the operation gave a result, even where one of them is allowed.
    expect([query, data, errors?.[0]]).toEqual([query, null, expect.objectContaining(refusal)])
  }
  // Here the id arrives as a variable, so a check that looked only at literals in the query text
  // would miss it.
  const named = await backend.graphql('query ($user: String) {favoritesByUser(user: $user) {items {id}}}', {user: PLUS}, free.IdToken)
  expect(named.data).toBeNull()
  expect(await stored()).toEqual(before)
})

it('uses the caller when the user argument is missing or null', async () => {
  const {data} = await backend.graphql(`query ($user: String) {favoritesByUser(user: $user) {items {user}}}`, {user: null}, free.IdToken)
  // The caller's four seeded favorites, each with the caller's own id.
  expect(data).toEqual({favoritesByUser: {items: Array(4).fill({user: FREE})}})
})

it('lets guests and signed-in users use only their own fields', async () => {
  const guest = await backend.guest()
  const lookup = '{lookupUser(email: "free@example.com")}'
  // The field returns JSON as a string, so the order of its keys matters here too.
  expect((await backend.graphql(lookup, {}, guest)).data).toEqual({lookupUser: '{"status":"native","deletionStatus":"OK"}'})
  // The third query joins a guest field with one that guests may not use, and the last sends the
  // guest field with a user's token.
  for (const [query, authorization] of [
    ['{getSeries(id: "1001") {id}}', guest],
    ['{__schema {queryType {name}}}', guest],
    ['{lookupUser(email: "free@example.com") getSeries(id: "1001") {id}}', guest],
    [lookup, free.IdToken],
  ] as const) {
    expect([query, (await backend.graphql(query, {}, authorization)).errors?.[0]?.message]).toEqual([query, expect.stringContaining('Not Authorized')])
  }
})

it('responds with 401 to missing, expired, forged and wrong tokens', async () => {
  const expired = async () => {
    // The lifetime applies to new tokens only, so it is set before signing in. A negative one
    // makes them expired from the start. A separate user is taken because the setting stays on the
    // account.
    await backend.send('/test/users/new@example.com', {method: 'PATCH', body: {tokenSeconds: -1}})
    return backend.signIn('new@example.com')
  }
  const [head, body] = free.IdToken.split('.')
  // A fresh RSA key that the server doesn't know. The forged token has the original header and
  // claims, so only checking the signature can tell it apart.
  const foreignKey = createPrivateKey(
    generateKeyPairSync('rsa', {modulusLength: 2048, privateKeyEncoding: {type: 'pkcs8', format: 'pem'}, publicKeyEncoding: {type: 'spki', format: 'pem'}})
      .privateKey,
  )
  const forged = `${head}.${body}.${sign('RSA-SHA256', Buffer.from(`${head}.${body}`), foreignKey).toString('base64url')}`
  // Claims to need no signature and ends in a dot with nothing after it.
  const unsigned = `${Buffer.from('{"alg":"none"}').toString('base64url')}.${body}.`
  const {IdToken, AccessToken} = await expired()
  const provider = await (await backend.send('/test/provider-token', {body: {provider: 'Google', email: 'free@example.com'}})).json()

  // GraphQL takes the bare ID token, so the same valid token fails with "Bearer " before it, as do
  // an access token and one signed for a provider.
  for (const wrong of ['', 'nonsense', `Bearer ${free.IdToken}`, IdToken, forged, unsigned, free.AccessToken, provider.token]) {
    const response = await backend.send('/graphql', {body: {query: '{getSeries(id: "1001") {id}}'}, headers: {authorization: wrong}})
    expect([wrong, response.status, await response.json()]).toEqual([wrong, 401, {errors: [expect.objectContaining({errorType: 'UnauthorizedException'})]}])
    // Without this header, a browser would hide the 401 from the page that sent the request.
    expect(response.headers.get('access-control-allow-origin')).toBe('*')
  }
  // The REST routes are the other way round: a valid access token fails without "Bearer ", and an
  // ID token fails even with it.
  for (const wrong of ['Bearer ', free.AccessToken, `Bearer ${AccessToken}`, `Bearer ${free.IdToken}`]) {
    expect((await backend.send('/rest/getEOYStats', {headers: {authorization: wrong}})).status).toBe(401)
    expect((await backend.send('/rest/saveCustomerTimezone', {body: {timezone: 'Europe/Berlin'}, headers: {authorization: wrong}})).status).toBe(401)
  }
})

it('rejects the guest signatures that the hosted service rejects', async () => {
  const guest = await backend.guest()
  const otherGuest = await backend.guest()
  // Signed and sent as the same string, because the signature covers the exact body.
  const body = JSON.stringify({query: '{lookupUser(email: "free@example.com")}'})
  // Signs as if the clock were off by n minutes; negative values lie in the past.
  const minutes = (n: number) => guest(body, new Date(Date.now() + n * 60_000))
  const send = async (headers: Record<string, string>) => (await fetch(`${backend.address}/graphql`, {method: 'POST', body, headers})).headers
  const responses = {
    'four minutes late': await send(await minutes(-4)),
    'six minutes late': await send(await minutes(-6)),
    'six minutes early': await send(await minutes(6)),
    'for another body': await send(await guest('{}')),
    'with a part of another one': await send({...(await minutes(0)), authorization: String((await otherGuest(body)).authorization)}),
    'without a signature': await send({authorization: 'AWS4-HMAC-SHA256 Credential=ASIAMADEUP/x'}),
  }
  // Null means that the response named no error, so four minutes of delay are accepted and six in
  // either direction are not.
  expect(Object.fromEntries(Object.entries(responses).map(([how, headers]) => [how, headers.get('x-amzn-errortype')]))).toEqual({
    'four minutes late': null,
    'six minutes late': 'InvalidSignatureException',
    'six minutes early': 'InvalidSignatureException',
    'for another body': 'InvalidSignatureException',
    'with a part of another one': 'UnrecognizedClientException',
    'without a signature': 'IncompleteSignatureException',
  })
})

it('rotates refresh tokens if enabled, with different errors for reused and revoked ones', async () => {
  const ClientId = process.env.EXPO_PUBLIC_USER_POOL_CLIENT_ID
  const rotate = (setting: object) => backend.send('/test/token-rotation', {method: 'PUT', body: setting})
  // Gives the new refresh token, undefined if the renewal worked without issuing one, or the name
  // of the error.
  const refresh = async (RefreshToken: string) => {
    type Renewal = {AuthenticationResult?: Partial<Tokens>; __type?: string}
    const {AuthenticationResult, __type} = await backend.pool<Renewal>('GetTokensFromRefreshToken', {ClientId, RefreshToken})
    return AuthenticationResult ? AuthenticationResult.RefreshToken : __type
  }
  const {RefreshToken: first} = await backend.signIn('free@example.com')
  // Rotation is off at first: the renewal succeeds, but the old refresh token stays in use.
  expect(await refresh(first)).toBeUndefined()
  await rotate({isOn: true, graceSeconds: 60})
  await refresh(first) // as if the response was lost
  // Within the grace period, the first token can be used again although it was already exchanged.
  const second = String(await refresh(first))
  await rotate({isOn: true})
  const third = String(await refresh(second))
  // Without grace seconds, the exchange one line above has used up the second token. The third was
  // never exchanged but is revoked next, hence the other error.
  expect(await refresh(second)).toBe('RefreshTokenReuseException')
  await backend.pool('RevokeToken', {ClientId, Token: third})
  expect(await refresh(third)).toBe('NotAuthorizedException')
  await rotate({})
})

it('throttles password guessing for one account, not for others', async () => {
  const guess = async (times: number) => {
    for (let n = 0; n < times; n++) await backend.signIn('plus@example.com', 'Wrong-1234')
  }
  await guess(10)
  // Ten wrong guesses still let the right password through. After the eleven that follow, even the
  // right one fails.
  expect(await backend.signIn('plus@example.com')).toBeDefined()
  await guess(11)
  expect(await backend.signIn('plus@example.com')).toBeUndefined()
  // Another account can still sign in from the same client, so the limit is not tied to the
  // client.
  expect(await backend.signIn('free@example.com')).toBeDefined()
})

it('does not expose the test controls to web pages', async () => {
  // Succeeds without browser headers, which shows that the controls are on and that the 404s below
  // come from the headers alone.
  expect((await backend.send('/test/requests')).status).toBe(200)
  for (const headers of [{origin: 'http://localhost:8081'}, {'sec-fetch-site': 'same-origin'}] as Record<string, string>[]) {
    const response = await backend.send('/test/reset', {method: 'POST', headers})
    // The answer is the same as for an unknown path, and it has no CORS header that would let a
    // page read it.
    expect([response.status, response.headers.get('access-control-allow-origin')]).toEqual([404, null])
  }
})

import {beforeEach, expect, test, vi} from 'vitest'
import {fakeUserPool, poolSettings} from '#/testing/fakeUserPool'
import {protectedStore} from '../protectedStore/protectedStore'
import {userPool} from './userPool'

beforeEach(async () => {
  fakeUserPool()
  userPool.configure(poolSettings)
  await userPool.signOut()
})

test('the clock drift is in seconds, and negative if the phone is behind', async () => {
  fakeUserPool({clockAheadSeconds: 600})
  const {signInUserSession} = await userPool.signIn('ann', 'right')
  expect(signInUserSession.clockDrift).toBeCloseTo(-600, -1)
})

test.each([5, -5])('tokens are renewed in time after a clock that was %i hours off is corrected', async hours => {
  vi.useFakeTimers({toFake: ['Date', 'performance']})
  fakeUserPool({clockAheadSeconds: -hours * 3600})
  const {signInUserSession} = await userPool.signIn('ann', 'right')
  vi.setSystemTime(Date.now() - hours * 3_600_000)
  vi.advanceTimersByTime(3_599_000)
  fakeUserPool()
  await userPool.currentSession()
  const renewed = (await userPool.currentUser({bypassCache: false})).signInUserSession
  expect(renewed.accessToken.payload.exp).toBeGreaterThan(signInUserSession.accessToken.payload.exp + 3000)
  vi.useRealTimers()
})

test('a refused sign-in keeps the previous session, a successful one replaces it', async () => {
  await userPool.signIn('ann', 'right')
  await expect(userPool.signIn('ben', 'wrong')).rejects.toMatchObject({code: 'NotAuthorizedException'})
  expect((await userPool.currentUser({bypassCache: false})).username).toBe('ann')
  await userPool.signIn('ben', 'right')
  expect((await userPool.currentUser({bypassCache: false})).username).toBe('ben')
})

test.each([
  ['another sign-in', () => userPool.signIn('ben', 'right'), 'ben'],
  ['a sign-out', () => userPool.signOut(), 'signed out'],
  ['a timeout', () => vi.advanceTimersByTimeAsync(20_000), 'signed out'],
])('a sign-in opens no session if its response arrives after %s', async (_when, meanwhile, expected) => {
  vi.useFakeTimers()
  const service = fakeUserPool()
  const release = service.hold('InitiateAuth')
  const attempt = userPool.signIn('ann', 'right').catch(({code}) => code)
  fakeUserPool()
  await meanwhile()
  release(service.tokens('ann'))
  expect(await attempt).toMatch(/SignInSuperseded|NetworkError/)
  vi.useRealTimers()
  expect(
    await userPool.currentUser({bypassCache: false}).then(
      ({username}) => username,
      () => 'signed out',
    ),
  ).toBe(expected)
})

test('the previous user’s session stays open until `clearPreviousUser` resolves; if it rejects, the sign-in fails', async () => {
  await userPool.signIn('ann', 'right')
  const username = async () => (await userPool.currentUser({bypassCache: false})).username
  await userPool.signIn('ben', 'right', async () => expect(await username()).toBe('ann'))
  expect(await username()).toBe('ben')
  await expect(userPool.signIn('ann', 'right', () => Promise.reject(new Error('No room')))).rejects.toThrow('No room')
  expect(await username()).toBe('ben')
})

test('a user of a log-in provider can only sign in with the right code', async () => {
  const signIn = async (code: string) => userPool.answerChallenge(await userPool.signInCustom('zoe'), code)
  await expect(signIn('wrong')).rejects.toMatchObject({code: 'NotAuthorizedException'})
  expect((await signIn('right')).username).toBe('zoe')
})

test.each([
  ['succeeds late', (service: ReturnType<typeof fakeUserPool>) => service.tokens('ann')],
  ['is refused late', (service: ReturnType<typeof fakeUserPool>) => service.refusal],
])('a renewal that %s does not change the session of the next user', async (_how, answer) => {
  const service = fakeUserPool({tokenSeconds: 1}) // so they are always due for renewal
  await userPool.signIn('ann', 'right')
  const release = service.hold('GetTokensFromRefreshToken')
  const renewal = userPool.currentSession().catch(() => 'failed')

  await userPool.signOut()
  fakeUserPool()
  await userPool.signIn('ben', 'right')
  release(answer(service))
  expect(await renewal).toBe('failed')
  expect((await userPool.currentUser({bypassCache: false})).username).toBe('ben')
})

test.each([
  ['has ended the session', 'NotAuthorizedException'],
  ['has deleted the account', 'UserNotFoundException'],
  ['has replaced the refresh token in a response that was lost', 'RefreshTokenReuseException'],
])('the user is signed out when the service %s', async (_reason, __type) => {
  const service = fakeUserPool()
  await userPool.signIn('ann', 'right')
  service.operations.GetUser = service.operations.GetTokensFromRefreshToken = () => ({__type})
  await expect(userPool.currentUser({bypassCache: true})).rejects.toBe('The user is not authenticated')
  await expect(userPool.currentSession()).rejects.toBe('No current user')
})

test('each call with `bypassCache` fetches the attributes of the current user again', async () => {
  const service = fakeUserPool()
  await userPool.signIn('ann', 'right')
  let answers = 0
  const usernameOf = (token: string) => JSON.parse(Buffer.from(token.split('.')[1] ?? '', 'base64url').toString()).username
  service.operations.GetUser = ({AccessToken}) => ({UserAttributes: [{Name: 'name', Value: `answer ${++answers} about ${usernameOf(AccessToken)}`}]})
  const name = async () => (await userPool.currentUser({bypassCache: true})).attributes?.name

  expect([await name(), await name()]).toEqual(['answer 1 about ann', 'answer 2 about ann'])
  await userPool.signIn('ben', 'right')
  expect(await name()).toBe('answer 3 about ben')
})

const account = {username: 'zoe', password: 'right', attributes: {name: 'Zoe'}, clientMetadata: {platform: 'ios'}}

test.each<[what: string, operation: string, act: () => Promise<unknown>, requests: number]>([
  ['fetching the user', 'GetUser', () => userPool.currentUser({bypassCache: true}), 3],
  ['a renewal', 'GetTokensFromRefreshToken', () => userPool.currentSession({renewAnyway: true}), 3],
  ['a sign-in', 'InitiateAuth', () => userPool.signIn('ann', 'right'), 1],
  ['a sign-up', 'SignUp', () => userPool.signUp(account), 1],
  ['a new phone number', 'UpdateUserAttributes', () => userPool.updateAttributes({phone_number: '+49123'}), 1],
])('while the service is busy, %s is only retried if that is safe', async (_what, operation, act, requests) => {
  const service = fakeUserPool()
  await userPool.signIn('ann', 'right')
  vi.useFakeTimers({toFake: ['setTimeout', 'clearTimeout']})
  const busy = vi.fn(() => ({__type: 'com.amazonaws.cognito#TooManyRequestsException'}))
  service.operations[operation] = busy
  const failure = act().catch(({code}) => code)
  await vi.runAllTimersAsync()
  expect([await failure, busy.mock.calls.length]).toEqual(['TooManyRequestsException', requests])
  vi.useRealTimers()
})

test('the user can sign in and out on a full disk', async () => {
  const refusing = (['write', 'remove'] as const).map(change => vi.spyOn(protectedStore, change).mockRejectedValue(new Error('The disk is full')))
  await userPool.signIn('ann', 'right')
  expect((await userPool.currentUser({bypassCache: true})).username).toBe('ann')
  await userPool.signOut()
  await expect(userPool.currentSession()).rejects.toBe('No current user')
  for (const spy of refusing) spy.mockRestore()
})

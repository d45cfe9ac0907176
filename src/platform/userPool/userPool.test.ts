import {beforeEach, expect, test, vi} from 'vitest'
import {fakeUserPool, poolSettings} from '#/testing/fakeUserPool'
import {protectedStore} from '../protectedStore/protectedStore'
import {userPool} from './userPool'

beforeEach(async () => {
  fakeUserPool()
  userPool.configure(poolSettings)
  await userPool.signOut()
})

test('a phone whose clock runs behind is told how far, in seconds and with the right sign', async () => {
  fakeUserPool({clockAheadSeconds: 600})
  const {signInUserSession} = await userPool.signIn('ann', 'right')
  expect(signInUserSession.clockDrift).toBeCloseTo(-600, -1)
})

test.each([5, -5])('tokens are renewed in time after a clock that was %i hours off is put right', async hours => {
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

test('a refused sign-in leaves the former session in place, an accepted one replaces it', async () => {
  await userPool.signIn('ann', 'right')
  await expect(userPool.signIn('ben', 'wrong')).rejects.toMatchObject({code: 'NotAuthorizedException'})
  expect((await userPool.currentUser({bypassCache: false})).username).toBe('ann')
  await userPool.signIn('ben', 'right')
  expect((await userPool.currentUser({bypassCache: false})).username).toBe('ben')
})

test.each([
  ['another sign-in has followed', () => userPool.signIn('ben', 'right'), 'ben'],
  ['its listener has signed out', () => userPool.signOut(), 'nobody'],
  ['it was given up', () => vi.advanceTimersByTimeAsync(20_000), 'nobody'],
])('a sign-in whose answer comes when %s opens no session', async (_when, meanwhile, expected) => {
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
      () => 'nobody',
    ),
  ).toBe(expected)
})

test('the former listener’s session holds until there is room for the next one, who does not get in without', async () => {
  await userPool.signIn('ann', 'right')
  const username = async () => (await userPool.currentUser({bypassCache: false})).username
  await userPool.signIn('ben', 'right', async () => expect(await username()).toBe('ann'))
  expect(await username()).toBe('ben')
  await expect(userPool.signIn('ann', 'right', () => Promise.reject(new Error('No room')))).rejects.toThrow('No room')
  expect(await username()).toBe('ben')
})

test('a provider’s listener gets in with the right code only', async () => {
  const enter = async (code: string) => userPool.answerChallenge(await userPool.signInCustom('zoe'), code)
  await expect(enter('wrong')).rejects.toMatchObject({code: 'NotAuthorizedException'})
  expect((await enter('right')).username).toBe('zoe')
})

test.each([
  ['succeeds late', (service: ReturnType<typeof fakeUserPool>) => service.tokens('ann')],
  ['is refused late', (service: ReturnType<typeof fakeUserPool>) => service.refusal],
])('a renewal that %s does not touch the session of the next listener', async (_how, answer) => {
  const service = fakeUserPool({tokenSeconds: 1}) // at once as good as expired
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
  ['has ended', 'NotAuthorizedException'],
  ['knows no account for any more', 'UserNotFoundException'],
  ['has given another refresh token, in an answer that was lost', 'RefreshTokenReuseException'],
])('a sign-in that the service %s counts as none', async (_reason, __type) => {
  const service = fakeUserPool()
  await userPool.signIn('ann', 'right')
  service.operations.GetUser = service.operations.GetTokensFromRefreshToken = () => ({__type})
  await expect(userPool.currentUser({bypassCache: true})).rejects.toBe('The user is not authenticated')
  await expect(userPool.currentSession()).rejects.toBe('No current user')
})

test('the service is asked anew for each question, and about the listener of the moment', async () => {
  const service = fakeUserPool()
  await userPool.signIn('ann', 'right')
  let answers = 0
  const listenerOf = (token: string) => JSON.parse(Buffer.from(token.split('.')[1] ?? '', 'base64url').toString()).username
  service.operations.GetUser = ({AccessToken}) => ({UserAttributes: [{Name: 'name', Value: `answer ${++answers} about ${listenerOf(AccessToken)}`}]})
  const name = async () => (await userPool.currentUser({bypassCache: true})).attributes?.name

  expect([await name(), await name()]).toEqual(['answer 1 about ann', 'answer 2 about ann'])
  await userPool.signIn('ben', 'right')
  expect(await name()).toBe('answer 3 about ben')
})

const account = {username: 'zoe', password: 'right', attributes: {name: 'Zoe'}, clientMetadata: {platform: 'ios'}}

test.each<[what: string, operation: string, act: () => Promise<unknown>, requests: number]>([
  ['a question', 'GetUser', () => userPool.currentUser({bypassCache: true}), 3],
  ['a renewal', 'GetTokensFromRefreshToken', () => userPool.currentSession({renewAnyway: true}), 3],
  ['a password', 'InitiateAuth', () => userPool.signIn('ann', 'right'), 1],
  ['a new account', 'SignUp', () => userPool.signUp(account), 1],
  ['a phone number', 'UpdateUserAttributes', () => userPool.updateAttributes({phone_number: '+49123'}), 1],
])('while the service is busy, %s is sent as often as does no harm', async (_what, operation, act, requests) => {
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

test('a phone that can store nothing still lets its listener in and out', async () => {
  const refusing = (['write', 'remove'] as const).map(change => vi.spyOn(protectedStore, change).mockRejectedValue(new Error('The disk is full')))
  await userPool.signIn('ann', 'right')
  expect((await userPool.currentUser({bypassCache: true})).username).toBe('ann')
  await userPool.signOut()
  await expect(userPool.currentSession()).rejects.toBe('No current user')
  for (const spy of refusing) spy.mockRestore()
})

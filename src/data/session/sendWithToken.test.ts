import {beforeEach, expect, test, vi} from 'vitest'
import {userPool} from '#/platform/userPool/userPool'
import {fakeUserPool, poolSettings} from '#/testing/fakeUserPool'
import {clearCachedUserData, getAccessJwtToken, getJwtToken} from './currentUser'
import {sendWithToken} from './sendWithToken'
import {runSignOutHooks} from './signOutHooks'

let renewals: number
let sent: string[]
/** The tokens that the server rejects: all, or those from before the first renewal. */
let rejectedTokens: 'all' | 'old'

beforeEach(async () => {
  renewals = 0
  sent = []
  rejectedTokens = 'old'
  const service = fakeUserPool()
  const renew = service.operations.GetTokensFromRefreshToken
  service.operations.GetTokensFromRefreshToken = body => {
    renewals++
    return renew?.(body) ?? {}
  }
  userPool.configure(poolSettings)
  await userPool.signOut()
  await runSignOutHooks('forget', vi.fn())
})

const request = async (getToken: () => Promise<string | undefined> = getJwtToken, meanwhile?: () => unknown) => {
  const {status} = await sendWithToken(getToken, async token => {
    const isRejected = rejectedTokens === 'all' || renewals === 0 || !token
    sent.push(token)
    await meanwhile?.()
    return new Response(null, {status: isRejected ? 401 : 200})
  })
  return status
}

test('requests that are rejected at the same time share a token renewal, and later ones use its tokens', async () => {
  await userPool.signIn('ann', 'right')
  const late = () => new Promise(resolve => setTimeout(resolve, sent.length === 4 ? 20 : 0))
  expect(await Promise.all([request(), request(), request(getAccessJwtToken), request(getJwtToken, late)])).toEqual([200, 200, 200, 200])
  expect([renewals, sent.length, new Set(sent).size]).toEqual([1, 8, 4])
})

test.each([
  ['that is rejected twice is not sent a third time', 'ann', undefined, 2, 1],
  ['without a signed-in user is not retried', undefined, undefined, 1, 0],
  ['is not retried after its user has signed out', 'ann', clearCachedUserData, 1, 1],
])('a request %s', async (_title, username, meanwhile, times, renewed) => {
  rejectedTokens = 'all'
  if (username) await userPool.signIn(username, 'right')
  expect(await request(getJwtToken, meanwhile)).toBe(401)
  expect([sent.length, renewals]).toEqual([times, renewed])
})

test('while the server rejects every token, they are renewed once a minute', async () => {
  vi.useFakeTimers({toFake: ['Date']})
  rejectedTokens = 'all'
  await userPool.signIn('ann', 'right')
  const renewalsByMinute: number[] = []
  for (let second = 0; second < 180; second += 3) {
    await request()
    vi.advanceTimersByTime(3000)
    renewalsByMinute[Math.floor(second / 60)] = renewals
  }
  expect(renewalsByMinute).toEqual([1, 2, 3])
  vi.useRealTimers()
})

import {beforeEach, expect, test, vi} from 'vitest'
import {userPool} from '#/platform/userPool/userPool'
import {fakeUserPool, poolSettings} from '#/testing/fakeUserPool'
import {clearCachedUserData, getAccessJwtToken, getJwtToken} from './currentUser'
import {sendWithToken} from './sendWithToken'

let renewals: number
let sent: string[]
/** What the server refuses: everything, or what the pool issued before the first renewal. */
let refuses: 'all' | 'old'

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  renewals = 0
  sent = []
  refuses = 'old'
  const service = fakeUserPool()
  const renew = service.operations.GetTokensFromRefreshToken
  service.operations.GetTokensFromRefreshToken = body => {
    renewals++
    return renew?.(body) ?? {}
  }
  userPool.configure(poolSettings)
  await userPool.signOut()
})

const ask = async (getToken: () => Promise<string | undefined> = getJwtToken, meanwhile?: () => unknown) => {
  const {status} = await sendWithToken(getToken, async token => {
    const isRefused = refuses === 'all' || renewals === 0 || !token
    sent.push(token)
    await meanwhile?.()
    return new Response(null, {status: isRefused ? 401 : 200})
  })
  return status
}

test('requests that are refused at the same time share a renewal, and those refused later use its tokens', async () => {
  await userPool.signIn('ann', 'right')
  const late = () => new Promise(resolve => setTimeout(resolve, sent.length === 4 ? 20 : 0))
  expect(await Promise.all([ask(), ask(), ask(getAccessJwtToken), ask(getJwtToken, late)])).toEqual([200, 200, 200, 200])
  expect([renewals, sent.length, new Set(sent).size]).toEqual([1, 8, 4])
})

test.each([
  ['refused again is not sent a third time', 'ann', undefined, 2, 1],
  ['of a guest is not sent again', undefined, undefined, 1, 0],
  ['whose listener has left meanwhile is not sent for the next one', 'ann', clearCachedUserData, 1, 1],
])('a request %s', async (_title, username, meanwhile, times, renewed) => {
  refuses = 'all'
  if (username) await userPool.signIn(username, 'right')
  expect(await ask(getJwtToken, meanwhile)).toBe(401)
  expect([sent.length, renewals]).toEqual([times, renewed])
})

/*
 * Checks what survives when the server process is killed, stopped and started again on the same
 * data folder. The first test registers an account and writes with it until the kill, and the
 * second signs in to that account again, so their order matters. The last test leaves the server
 * aside and opens the store directly in a folder of its own.
 */
import {mkdtempSync, rmSync} from 'node:fs'
import {tmpdir} from 'node:os'
import {join} from 'node:path'
import {afterAll, beforeAll, expect, it} from 'vitest'
import {store} from '../src/store.ts'
import {Backend, PASSWORD, type Tokens} from './support.ts'

const backend = new Backend()
beforeAll(() => backend.start())
afterAll(() => backend.end())

const ClientId = process.env.EXPO_PUBLIC_USER_POOL_CLIENT_ID
type Stored = {listeningHistoryByUser: {items: {id: string; percentageCompleted: number}[]}}
const SAVE = 'mutation ($input: SetListeningHistoriesInput!) {setListeningHistories(input: $input) {items {id}}}'

it('keeps every confirmed write and the session when it is killed during a write', async () => {
  const email = 'Stays@Example.com'
  const {UserSub: user} = await backend.pool<{UserSub: string}>('SignUp', {
    ClientId,
    Username: email,
    Password: 'Keep-this-1',
    UserAttributes: [{Name: 'name', Value: 'Stays Here'}],
  })
  const {IdToken, RefreshToken} = await backend.signIn('stays@example.com', 'Keep-this-1')
  const follow = `mutation {createFavorite(input: {id: "${user}-1001", user: "${user}", seriesID: 1001, status: active}) {id}}`
  expect((await backend.graphql(follow, {}, IdToken)).errors).toBeUndefined()

  const confirmed: string[] = []
  // Each worker writes one item after another under its own number, so ids never collide. An id
  // counts as confirmed only once the response is in, which leaves out a write that the kill cuts
  // short. The loop has no exit of its own: it ends when a request fails.
  const writer = async (worker: number) => {
    for (let n = 0; ; n++) {
      const id = `${user}-${worker}-${n}`
      const items = [{id, episodeID: `${worker}-${n}`, seriesID: '1001', percentageCompleted: 33.333}]
      if ((await backend.graphql(SAVE, {input: {items}}, IdToken)).errors) throw new Error('A write was refused.')
      confirmed.push(id)
    }
  }
  // The kill makes the writers reject, so allSettled collects the rejections and the later await
  // cannot throw.
  const writers = Promise.allSettled([0, 1, 2, 3, 4, 5, 6, 7].map(writer))
  while (confirmed.length < 300) await new Promise(resolve => setTimeout(resolve, 5))
  await backend.stop('SIGKILL')
  await writers
  await backend.start()

  const renewed = await backend.pool<{AuthenticationResult: Tokens}>('GetTokensFromRefreshToken', {ClientId, RefreshToken})
  const stored = '{listeningHistoryByUser {items {id percentageCompleted}} favoritesByUser {items {seriesID}}}'
  const {data} = await backend.graphql<Stored>(stored, {}, renewed.AuthenticationResult.IdToken)
  const kept = new Map(data?.listeningHistoryByUser.items.map(item => [item.id, item.percentageCompleted]))
  // The writers sent 33.333 and the server returns it with two decimals, 33.33. A lost item gives
  // undefined and so shows up in this list too.
  expect(confirmed.filter(id => kept.get(id) !== 33.33)).toEqual([])
  expect(data).toMatchObject({favoritesByUser: {items: [{seriesID: '1001'}]}})
  // The ID token from before the kill still works, not just the renewed one.
  expect((await backend.graphql('{getSeries(id: "1001") {id}}', {}, IdToken)).errors).toBeUndefined()
})

it('accepts only the current password for the seeded accounts after a restart', async () => {
  await backend.stop()
  await backend.start({SEED_PASSWORD: 'For-guests-2'})
  const passwords = [PASSWORD, 'For-guests-2']
  // The order is account first, then password: free with the old and the new one, then plus with
  // the old and the new one. A refused sign-in gives undefined, hence false, true, false, true.
  const tokens = await Promise.all(['free@example.com', 'plus@example.com'].flatMap(email => passwords.map(password => backend.signIn(email, password))))
  expect(tokens.map(Boolean)).toEqual([false, true, false, true])
  // An account that a user registered keeps its own password, as the setting changes the seeded
  // ones only.
  expect(await backend.signIn('stays@example.com', 'Keep-this-1')).toBeTruthy()
})

it('deletes the oldest short link when the limit is reached, even after a restart', () => {
  const folder = mkdtempSync(join(tmpdir(), 'store-'))
  const almostHalf = 'x'.repeat(3_000_000)
  store.open(folder)
  // The codes sort in the opposite order to their age. Deleting by code would remove "a-newer"
  // first, so the result proves that age decides, and reopening the store proves that the age is
  // stored.
  store.put('link', 'z-oldest', almostHalf)
  store.put('link', 'a-newer', almostHalf)
  store.close()
  store.open(folder)
  store.put('link', 'm-newest', almostHalf)
  const kept = ['z-oldest', 'a-newer', 'm-newest'].filter(code => store.get('link', code))
  // Closing and cleaning up come before the assertion, so a failure leaves no folder behind.
  store.close()
  rmSync(folder, {recursive: true})
  expect(kept).toEqual(['a-newer', 'm-newest'])
})

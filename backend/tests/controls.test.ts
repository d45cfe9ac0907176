import {afterAll, beforeAll, expect, test} from 'vitest'
import {Backend, FREE} from './support.ts'

const backend = new Backend()
beforeAll(() => backend.start())
afterAll(() => backend.end())

const patch = (body: object) => backend.send('/test/users/free@example.com', {method: 'PATCH', body})
const stored = async () => (await backend.send('/test/users/free@example.com')).json()

test('a listener is changed as told, and not at all by a key that nobody knows', async () => {
  const before = await stored()
  const refused = await patch({entitlement: 'brimolaPlus', entitlment: 'free'})
  expect([refused.status, await stored()]).toEqual([400, before])

  const changes = {attributes: {name: 'Fred', gender: 'male'}, identities: ['Google'], follows: ['1010', {seriesID: '1011', status: 'inactive'}]}
  const history = [
    {episodeID: '1009003', percentageCompleted: 12},
    {episodeID: '1002001', percentageCompleted: 50},
  ]
  expect((await patch({...changes, history})).status).toBe(200)
  const {IdToken} = await backend.signIn('free@example.com')
  const {data} = await backend.ask(
    `{getContinueListeningCollectionData {items {id}} getFederatedIdentitiesByUser {items {provider}}
      favoritesByUser(status: {eq: "active"}) {items {seriesID}}}`,
    {},
    IdToken,
  )
  expect(data).toEqual({
    getContinueListeningCollectionData: {items: [{id: '1009003'}, {id: '1002001'}]},
    getFederatedIdentitiesByUser: {items: [{provider: 'Google'}]},
    favoritesByUser: {items: [{seriesID: '1010'}]},
  })
  expect(JSON.parse(Buffer.from(IdToken.split('.')[1] ?? '', 'base64url').toString())).toMatchObject({name: 'Fred', gender: 'male'})
})

test('the year in review is the same wherever it is asked for', async () => {
  await patch({statistics: {year: 2023, totalMinutesListened: 1.5, topShowIDs: ['1007']}})
  const {IdToken, AccessToken} = await backend.signIn('free@example.com')
  const ask = async (year: string) =>
    (
      await backend.ask(
        'query ($id: ID!, $year: String) {getListenerStats(user: $id, year: $year) {eoy {totalMinutesListened mostListenedToShow {id}}}}',
        {id: FREE, year},
        IdToken,
      )
    ).data
  expect(await ask('2023')).toEqual({getListenerStats: {eoy: {totalMinutesListened: 1.5, mostListenedToShow: {id: '1007'}}}})
  expect(await ask('2022')).toEqual({getListenerStats: {eoy: null}})
  const rest = async () => (await backend.send('/rest/getEOYStats', {headers: {authorization: `Bearer ${AccessToken}`}})).json()
  expect(await rest()).toMatchObject({totalMinutesListened: 1.5, mostListenedShowKeyartUrl: [[{width: 400}, {width: 1400}, {width: 3000}]]})
  await patch({statistics: null})
  expect(await rest()).toEqual({name: 'BadRequest'})
})

test('a single setting changes, and goes back to what is built in', async () => {
  const settings = async () => (await (await backend.send('/config/settings.json')).json()).settings
  const before = await settings()
  await backend.send('/test/config', {method: 'PATCH', body: {optional_screen_display: true, video: null}})
  const {video: _, ...others} = before
  expect(await settings()).toEqual({...others, optional_screen_display: true})
})

test('the catalogue grows to a thousand shows that can be listed, searched and heard', async () => {
  await backend.send('/test/catalogue', {body: {moreShows: 1000}})
  const {IdToken} = await backend.signIn('free@example.com')
  const {data} = await backend.ask<{searchSeriess: {total: number}; getSeries: {episodes: {items: {id: string}[]}}}>(
    '{searchSeriess(limit: 1) {total} getSeries(id: 2000) {episodes {items {id}}}}',
    {},
    IdToken,
  )
  expect(data?.searchSeriess.total).toBe(1036)
  const [episode] = data?.getSeries.episodes.items ?? []
  expect((await backend.send(`/media/plus/${episode?.id}.mp3`, {method: 'HEAD'})).status).toBe(200)
})

/*
 * Changes users, configuration and catalogue through the control paths under `/test`, then reads
 * the effect back through GraphQL, REST, the settings file and the media paths. The tests share
 * one backend and nothing is reset between them, so a change remains for the tests that follow.
 * `patch` and `stored` write and read the same user, and tokens come from a sign-in after the
 * change.
 */
import {afterAll, beforeAll, expect, test} from 'vitest'
import {Backend, FREE} from './support.ts'

const backend = new Backend()
beforeAll(() => backend.start())
afterAll(() => backend.end())

const patch = (body: object) => backend.send('/test/users/free@example.com', {method: 'PATCH', body})
const stored = async () => (await backend.send('/test/users/free@example.com')).json()

test('a user is changed as requested, and not at all if one key is unknown', async () => {
  const before = await stored()
  // The first key is one that the backend knows, the second is not. Comparing the whole record
  // with its earlier state shows that the valid key was not applied either.
  const refused = await patch({entitlement: 'brimolaPlus', entitlment: 'free'})
  expect([refused.status, await stored()]).toEqual([400, before])

  // A follow is given either as a plain series id or as an object with its status. 1011 is
  // inactive, so the query for active favorites below must leave it out.
  const changes = {attributes: {name: 'Fred', gender: 'male'}, identities: ['Google'], follows: ['1010', {seriesID: '1011', status: 'inactive'}]}
  const history = [
    {episodeID: '1009003', percentageCompleted: 12},
    {episodeID: '1002001', percentageCompleted: 50},
  ]
  expect((await patch({...changes, history})).status).toBe(200)
  // Signing in has to come after the patch, because the name and gender are checked in the claims
  // of this token.
  const {IdToken} = await backend.signIn('free@example.com')
  const {data} = await backend.graphql(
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
  // The payload is the second of the three parts of the token. `toMatchObject` ignores the other
  // claims in it.
  expect(JSON.parse(Buffer.from(IdToken.split('.')[1] ?? '', 'base64url').toString())).toMatchObject({name: 'Fred', gender: 'male'})
})

test('GraphQL and REST return the same year in review', async () => {
  await patch({statistics: {year: 2023, totalMinutesListened: 1.5, topShowIDs: ['1007']}})
  const {IdToken, AccessToken} = await backend.signIn('free@example.com')
  const statisticsOf = async (year: string) =>
    (
      await backend.graphql(
        'query ($id: ID!, $year: String) {getListenerStats(user: $id, year: $year) {eoy {totalMinutesListened mostListenedToShow {id}}}}',
        {id: FREE, year},
        IdToken,
      )
    ).data
  expect(await statisticsOf('2023')).toEqual({getListenerStats: {eoy: {totalMinutesListened: 1.5, mostListenedToShow: {id: '1007'}}}})
  // A year without statistics is not an error: the object is returned with `eoy` set to null.
  expect(await statisticsOf('2022')).toEqual({getListenerStats: {eoy: null}})
  // REST takes the access token as a bearer token, while the GraphQL calls above pass the ID
  // token. No year is sent here.
  const rest = async () => (await backend.send('/rest/getEOYStats', {headers: {authorization: `Bearer ${AccessToken}`}})).json()
  expect(await rest()).toMatchObject({totalMinutesListened: 1.5, mostListenedShowKeyartUrl: [[{width: 400}, {width: 1400}, {width: 3000}]]})
  // Null removes the statistics, after which REST answers with an error name in place of numbers.
  await patch({statistics: null})
  expect(await rest()).toEqual({name: 'BadRequest'})
})

test('single settings of the configuration can be changed and removed', async () => {
  const settings = async () => (await (await backend.send('/config/settings.json')).json()).settings
  const before = await settings()
  // In this patch null removes a setting and another value sets it. The comparison below also
  // proves that the remaining settings are untouched.
  await backend.send('/test/config', {method: 'PATCH', body: {optional_screen_display: true, video: null}})
  const {video: _, ...others} = before
  expect(await settings()).toEqual({...others, optional_screen_display: true})
})

test('a thousand added shows can be listed and played', async () => {
  await backend.send('/test/catalogue', {body: {moreShows: 1000}})
  const {IdToken} = await backend.signIn('free@example.com')
  const {data} = await backend.graphql<{searchSeriess: {total: number}; getSeries: {episodes: {items: {id: string}[]}}}>(
    '{searchSeriess(limit: 1) {total} getSeries(id: 2000) {episodes {items {id}}}}',
    {},
    IdToken,
  )
  // `total` counts all matches despite `limit: 1`: the 1000 added shows and 36 others.
  expect(data?.searchSeriess.total).toBe(1036)
  const [episode] = data?.getSeries.episodes.items ?? []
  expect((await backend.send(`/media/plus/${episode?.id}.mp3`, {method: 'HEAD'})).status).toBe(200)
})

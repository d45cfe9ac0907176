import {beforeEach, expect, test, vi} from 'vitest'
import type {Favorite} from '#/data/content/records'
import {clearUser} from '#/data/session/clearUser'
import {fakePlayer, signIn} from '#/testing/fakeWorld'
import {extractFavorites, isFollowed} from './favorites'
import {addFavorite, deleteFavorite, receiveFavorite, receiveFavorites} from './favoritesActions'

const record = (status: 'active' | 'inactive'): Favorite => ({id: 'ann-s', seriesID: 's', status, series: {id: 's', title: 'Harbour'}})

beforeEach(async () => {
  await signIn('ann')
  vi.stubGlobal('fetch', async (_url: string, {body}: {body: string}) => {
    const {operationName, variables} = JSON.parse(body)
    if (operationName === 'UpdateFavorite') return Response.json({data: {updateFavorite: record(variables.input.status)}})
    return Response.json({data: {}})
  })
})

test('a followed show is listed with its title at once, before the server responds', async () => {
  const {dispatch, getState} = fakePlayer()
  const followed = dispatch(addFavorite({seriesID: 's', series: {id: 's', title: 'Harbour'}}))
  expect(getState().favoritesList.favorites.s?.series?.title).toBe('Harbour')
  await followed
})

test.each([
  ['follow', addFavorite, record('inactive'), true],
  ['unfollow', deleteFavorite, record('active'), false],
])('stale responses do not undo a %s', async (_action, action, before, expected) => {
  const {dispatch, getState} = fakePlayer()
  const listed = extractFavorites({favoritesData: {favoritesByUser: {items: [before]}}})
  dispatch(receiveFavorites(listed))
  await dispatch(action({seriesID: 's'}))
  dispatch(receiveFavorites(listed))
  dispatch(receiveFavorite(before))
  expect(isFollowed(getState().favoritesList.favorites, 's')).toBe(expected)
})

test('a show that the previous user has just followed is not listed for the next one', async () => {
  const {dispatch, getState} = fakePlayer()
  const respond = fetch
  let arrive = () => {}
  const arrival = new Promise<void>(resolve => {
    arrive = resolve
  })
  vi.stubGlobal('fetch', (...request: Parameters<typeof fetch>) => arrival.then(() => respond(...request)))
  const followed = dispatch(addFavorite({seriesID: 's'}))
  await dispatch(clearUser())
  await signIn('ben')
  arrive()
  await followed
  dispatch(receiveFavorites({}))
  expect(getState().favoritesList.favorites).toEqual({})
})

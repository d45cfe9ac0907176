import {applyMiddleware, legacy_createStore} from 'redux'
import {thunk} from 'redux-thunk'
import {beforeEach, expect, test, vi} from 'vitest'
import {updateCachedUserData} from '#/data/session/currentUser'
import {type AppDispatch, rootReducer} from '#/data/store/rootReducer'
import {type AppMode, SET_APPMODE, SET_APPMODE_ENABLED} from '#/data/store/slices/appMode'
import type {SearchHistoryItem} from '#/data/store/slices/search'
import {keyValue} from '#/platform/keyValue/keyValue'
import {deleteAllSearchHistory, getStorageKey, putSearchHistory, rehydrateSearchHistory} from './searchHistory'

const signInAs = (username: string) => updateCachedUserData({username, signInUserSession: {clockDrift: 0, accessToken: {payload: {exp: 4e9}}}})
const show = (id: string, o: Partial<SearchHistoryItem> = {}): SearchHistoryItem => ({
  resultType: 'series',
  id,
  title: id,
  image: 'i',
  showTypes: 'Fiction',
  ...o,
})

const store = legacy_createStore(rootReducer, undefined, applyMiddleware<AppDispatch>(thunk))
const {dispatch} = store
const recent = () =>
  store
    .getState()
    .search.searchHistory.map(({data}) => data.id)
    .join(' ')
const switchTo = (mode: AppMode) => {
  dispatch({type: SET_APPMODE_ENABLED, payload: {enabled: true}})
  dispatch({type: SET_APPMODE, payload: {mode}})
  return dispatch(rehydrateSearchHistory())
}

beforeEach(async () => {
  vi.useFakeTimers({now: 1_700_000_000_000, toFake: ['Date']})
  await signInAs('ann')
  await switchTo('DEFAULT_MODE')
  dispatch(deleteAllSearchHistory())
})

function open(item: SearchHistoryItem) {
  vi.advanceTimersByTime(1000)
  dispatch(putSearchHistory(item))
}

test('keeps the last ten opened results, and each show only once', () => {
  for (let id = 1; id <= 11; id++) open(show(`${id}`))
  expect(recent()).toBe('11 10 9 8 7 6 5 4 3 2')
  open(show('5', {resultType: 'season', seasonID: '5-1'}))
  expect(recent()).toBe('5 11 10 9 8 7 6 4 3 2')
})

test('each user has a separate list for each mode', async () => {
  open(show('grown-up'))
  await switchTo('KIDS_MODE')
  expect(recent()).toBe('')
  open(show('otters'))
  await signInAs('ben')
  await dispatch(rehydrateSearchHistory())
  expect(recent()).toBe('')
  await signInAs('ann')
  await dispatch(rehydrateSearchHistory())
  expect(recent()).toBe('otters')
  await switchTo('DEFAULT_MODE')
  expect(recent()).toBe('grown-up')
})

test('a result opened before the list of a new mode is loaded stays in the previous list', async () => {
  dispatch({type: SET_APPMODE, payload: {mode: 'KIDS_MODE'}})
  open(show('grown-up'))
  await dispatch(rehydrateSearchHistory())
  expect(recent()).not.toContain('grown-up')
  await switchTo('DEFAULT_MODE')
  expect(recent()).toBe('grown-up')
})

test('a stale read does not replace the list of the new mode', async () => {
  const slow = new Promise<string>(resolve => setTimeout(resolve, 20, JSON.stringify([{ts: 1, data: show('grown-up')}])))
  vi.spyOn(keyValue, 'read').mockReturnValueOnce(slow)
  const staleRead = dispatch(rehydrateSearchHistory())
  await switchTo('KIDS_MODE')
  const kids = recent()
  await staleRead
  expect(recent()).toBe(kids)
})

test('reads the storage format of older versions, without invalid entries', async () => {
  await keyValue.write(getStorageKey() ?? '', JSON.stringify({0: {ts: 2, data: show('b')}, 1: {ts: 1, data: show('a')}, 2: {ts: 3}, length: 3}))
  await dispatch(rehydrateSearchHistory())
  expect(recent()).toBe('b a')
})

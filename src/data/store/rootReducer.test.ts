import {applyMiddleware, legacy_createStore} from 'redux'
import {thunk} from 'redux-thunk'
import {beforeEach, describe, expect, test} from 'vitest'
import type {DownloadedEpisodeItem, Episode} from '#/data/content/records'
import {setCompleteEpisode, setEpisodes, setExtrasEpisodes} from './actions/episodeList'
import {FORGET_USER} from './ownership'
import {type AppAction, type AppDispatch, rootReducer} from './rootReducer'
import {
  cancelDownload,
  DOWNLOADS_SET_DOWNLOADED_EPISODES,
  setDownloadInProgress,
  setDownloadProgressPercent,
  updateEpisodeDownloadData,
} from './slices/downloads'
import {removeCompletedEpisode} from './slices/episodeList'
import {REMOVE_MODAL, SET_MODAL} from './slices/modal'
import {setForcedOffline, setIsConnectedAndInternetReachable} from './slices/netInfo'
import {setHasAuthedUser} from './slices/startup'
import {REHYDRATE_WORDMARK, SET_WORDMARK, setRegionModes} from './slices/wordmark'

const newStore = () => legacy_createStore(rootReducer, undefined, applyMiddleware<AppDispatch>(thunk))
let store: ReturnType<typeof newStore>
beforeEach(() => {
  store = newStore()
})

test('an unknown action causes no re-render', () => {
  const before = store.getState()
  store.dispatch({type: 'SET_MODAL'} as unknown as AppAction)
  expect(store.getState()).toBe(before)
})

test('without an authenticated user there is no cached user either', () => {
  store.dispatch(setHasAuthedUser(true))
  store.dispatch(setHasAuthedUser(false))
  expect(store.getState().startup).toMatchObject({hasAuthedUser: false, hasCachedUser: false})
})

test('a modal replaces the previous one, and is only removed by its own key', () => {
  const [offline, sleepTimer] = [{priority: 'MODAL_PRIORITY_HIGH'} as const, {}]
  store.dispatch({type: SET_MODAL, payload: {key: 'offline', modal: offline}})
  store.dispatch({type: SET_MODAL, payload: {key: 'sleeptimer_modal', modal: sleepTimer}})
  store.dispatch({type: REMOVE_MODAL, payload: {key: 'offline'}})
  expect(store.getState().modal.modals).toEqual({sleeptimer_modal: sleepTimer})
})

test('forced offline does not change the reported network state', () => {
  store.dispatch(setIsConnectedAndInternetReachable({isConnectedAndInternetReachable: true}))
  store.dispatch(setForcedOffline(true))
  expect(store.getState().netInfo).toMatchObject({isOffline: false, isForcedOffline: true, hasInitializedNetInfoState: true})
})

describe('the home page', () => {
  const [home, kids] = ['home', 'home-kids'].map(value => ({name: value, type: 'filter', value}))
  const restore = (selectedWordmark = kids ?? null) => store.dispatch({type: REHYDRATE_WORDMARK, payload: {selectedWordmark, previousWordmark: null}})

  test("the user's choice overrides the stored one", () => {
    store.dispatch({type: SET_WORDMARK, payload: {selectedWordmark: home ?? null}})
    restore()
    expect(store.getState().wordmark.selectedWordmark).toBe(home)
  })

  test('a sign-out resets the home page, but not the region', () => {
    store.dispatch(setRegionModes({region: 'DE', regionEnabledModes: ['HOME']}))
    restore()
    store.dispatch({type: FORGET_USER})
    expect(store.getState().wordmark).toMatchObject({selectedWordmark: null, region: 'DE', regionEnabledModes: ['HOME'], rehydrationDisabled: false})
  })
})

describe('progress since the app started', () => {
  const progress = (episode?: Episode) => episode?.listeningHistory?.items?.map(({percentageCompleted}) => percentageCompleted)

  test.each([
    ['started', {items: [{percentageCompleted: 10}, {percentageCompleted: 5}]}, [30, 5]],
    ['reset to 0', {items: [{percentageCompleted: 0}]}, [30]],
    ['never played', undefined, [30]],
  ])('is added to a copy of an episode that was %s', (_when, listeningHistory, expected) => {
    const currentEpisode: Episode = {id: '1', listeningHistory}
    const before = structuredClone(currentEpisode)
    store.dispatch(setEpisodes({currentEpisode, percentageCompleted: 30}))
    expect(progress(store.getState().episodeList.episodes['1'])).toEqual(expected)
    expect(currentEpisode).toEqual(before)
  })

  test('a finished episode is complete until it is played again', () => {
    store.dispatch(setCompleteEpisode({id: '1'}))
    store.dispatch(setCompleteEpisode(null))
    expect(progress(store.getState().episodeList.completedEpisodes['1'])).toEqual([100])
    store.dispatch(removeCompletedEpisode({id: '1'}))
    expect(store.getState().episodeList.completedEpisodes).toEqual({})
  })

  test('extras of several shows are merged', () => {
    store.dispatch(setExtrasEpisodes({extrasEpisodes: [{id: '1'}]}))
    store.dispatch(setExtrasEpisodes({extrasEpisodes: [{id: '2'}]}))
    expect(Object.keys(store.getState().episodeList.extrasEpisodes)).toEqual(['1', '2'])
  })
})

describe('downloads', () => {
  test('a cancelled download ignores stale progress events until it is started again', () => {
    const download = () => store.getState().downloads.downloadsInProgress['1-plus']
    store.dispatch(setDownloadInProgress('1-plus', true))
    store.dispatch(setDownloadProgressPercent('1-plus', 40))
    store.dispatch(cancelDownload('1-plus'))
    store.dispatch(setDownloadProgressPercent('1-plus', 60))
    expect(download()).toMatchObject({downloadInProgress: false, downloadProgressPercent: 0})
    expect(store.getState().downloads.shouldPauseDownloadsBeforeLoadingTrack).toBe(false)
    store.dispatch(setDownloadInProgress('1-plus', true))
    store.dispatch(setDownloadProgressPercent('1-plus', 20))
    expect(download()).toMatchObject({downloadInProgress: true, downloadProgressPercent: 20})
  })

  test('progress is updated in a copy of the downloaded episode', () => {
    const item = {episodeData: {episode: {id: '1', listeningHistory: {items: []}}}} as unknown as DownloadedEpisodeItem
    store.dispatch({type: DOWNLOADS_SET_DOWNLOADED_EPISODES, payload: {downloadedEpisodes: [item]}})
    store.dispatch(updateEpisodeDownloadData({id: '1'}, {percentageCompleted: 12}))
    expect(store.getState().downloads.downloadedEpisodes[0]?.episodeData.episode.listeningHistory?.items).toEqual([{percentageCompleted: 12}])
    expect(item.episodeData.episode.listeningHistory?.items).toEqual([])
  })
})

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

test('what no slice knows redraws nothing', () => {
  const before = store.getState()
  store.dispatch({type: 'SET_MODAL'} as unknown as AppAction)
  expect(store.getState()).toBe(before)
})

test('a signed-out listener is not found at the next start either', () => {
  store.dispatch(setHasAuthedUser(true))
  store.dispatch(setHasAuthedUser(false))
  expect(store.getState().startup).toMatchObject({hasAuthedUser: false, hasCachedUser: false})
})

test('a modal displaces the one before it, and only its own removal takes it away', () => {
  const [offline, sleepTimer] = [{priority: 'MODAL_PRIORITY_HIGH'} as const, {}]
  store.dispatch({type: SET_MODAL, payload: {key: 'offline', modal: offline}})
  store.dispatch({type: SET_MODAL, payload: {key: 'sleeptimer_modal', modal: sleepTimer}})
  store.dispatch({type: REMOVE_MODAL, payload: {key: 'offline'}})
  expect(store.getState().modal.modals).toEqual({sleeptimer_modal: sleepTimer})
})

test('forced offline is no report of the network', () => {
  store.dispatch(setIsConnectedAndInternetReachable({isConnectedAndInternetReachable: true}))
  store.dispatch(setForcedOffline(true))
  expect(store.getState().netInfo).toMatchObject({isOffline: false, isForcedOffline: true, hasInitializedNetInfoState: true})
})

describe('the home page', () => {
  const [home, kids] = ['home', 'home-kids'].map(value => ({name: value, type: 'filter', value}))
  const restore = (selectedWordmark = kids ?? null) => store.dispatch({type: REHYDRATE_WORDMARK, payload: {selectedWordmark}})

  test("the listener's choice beats the one stored on the device", () => {
    store.dispatch({type: SET_WORDMARK, payload: {selectedWordmark: home ?? null}})
    restore()
    expect(store.getState().wordmark.selectedWordmark).toBe(home)
  })

  test('the next listener starts afresh in the same region', () => {
    store.dispatch(setRegionModes({region: 'DE', regionEnabledModes: ['HOME']}))
    restore()
    store.dispatch({type: FORGET_USER})
    expect(store.getState().wordmark).toMatchObject({selectedWordmark: null, region: 'DE', regionEnabledModes: ['HOME'], rehydrationDisabled: false})
  })
})

describe('progress of this run', () => {
  const progress = (episode?: Episode) => episode?.listeningHistory?.items?.map(({percentageCompleted}) => percentageCompleted)

  test.each([
    ['begun', {items: [{percentageCompleted: 10}, {percentageCompleted: 5}]}, [30, 5]],
    ['at its start', {items: [{percentageCompleted: 0}]}, [30]],
    ['never heard', undefined, [30]],
  ])('shows on an episode that was %s, whose own record stays', (_when, listeningHistory, expected) => {
    const currentEpisode: Episode = {id: '1', listeningHistory}
    const before = structuredClone(currentEpisode)
    store.dispatch(setEpisodes({currentEpisode, percentageCompleted: 30}))
    expect(progress(store.getState().episodeList.episodes['1'])).toEqual(expected)
    expect(currentEpisode).toEqual(before)
  })

  test('an episode heard to its end is complete until it plays again', () => {
    store.dispatch(setCompleteEpisode({id: '1'}))
    store.dispatch(setCompleteEpisode(null))
    expect(progress(store.getState().episodeList.completedEpisodes['1'])).toEqual([100])
    store.dispatch(removeCompletedEpisode({id: '1'}))
    expect(store.getState().episodeList.completedEpisodes).toEqual({})
  })

  test('extras of one show join those of another', () => {
    store.dispatch(setExtrasEpisodes({extrasEpisodes: [{id: '1'}]}))
    store.dispatch(setExtrasEpisodes({extrasEpisodes: [{id: '2'}]}))
    expect(Object.keys(store.getState().episodeList.extrasEpisodes)).toEqual(['1', '2'])
  })
})

describe('downloads', () => {
  test('a cancelled download ignores late progress until it is started again', () => {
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

  test('progress reaches the stored copy in the list', () => {
    const item = {episodeData: {episode: {id: '1', listeningHistory: {items: []}}}} as unknown as DownloadedEpisodeItem
    store.dispatch({type: DOWNLOADS_SET_DOWNLOADED_EPISODES, payload: {downloadedEpisodes: [item]}})
    store.dispatch(updateEpisodeDownloadData({id: '1'}, {percentageCompleted: 12}))
    expect(store.getState().downloads.downloadedEpisodes[0]?.episodeData.episode.listeningHistory?.items).toEqual([{percentageCompleted: 12}])
    expect(item.episodeData.episode.listeningHistory?.items).toEqual([])
  })
})

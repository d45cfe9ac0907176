import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {INSUFFICIENT_STORAGE_MODAL_KEY} from '#/core/names/modalKeys'
import {clearUser} from '#/data/session/clearUser'
import {updateSettings} from '#/data/settings/settingsStore'
import {CUSTOMER_SET_CUSTOMER} from '#/data/store/slices/customer'
import {setDownloadInProgress} from '#/data/store/slices/downloads'
import {setForcedOffline, setIsConnectedAndInternetReachable, setNetworkType} from '#/data/store/slices/netInfo'
import {setToastRenderer} from '#/design/toasts/showToast'
import {alerts} from '#/platform/alerts/alerts'
import {fakeDisk} from '#/testing/fakeDisk'
import {fakeHost} from '#/testing/fakeHost'
import {fakePlayer, resetDevice} from '#/testing/fakeWorld'
import {deleteEpisode, downloadEpisode, ONE_HOUR, ONE_MINUTE} from './commands'
import * as engine from './engine'
import {handleEngineEvent} from './engineEvents'
import {calculateQueryDate, forgetNewReleases, getNewReleases, getPermissions, stopNewReleases} from './newReleases'
import {dropPendingReleases} from './pendingReleases'

let server: ReturnType<typeof fakeHost>
let store: ReturnType<typeof fakePlayer>
const toasts: string[] = []

const changeSettings = (settings: {downloadsNewEpisodes?: boolean; downloadsAllowWiFiOnly?: boolean; appLastTime?: number}) =>
  store.dispatch(updateSettings({settingsToUpdate: settings}))
const setCustomer = () => store.dispatch({type: CUSTOMER_SET_CUSTOMER, payload: {customer: {user: 'ann', entitlement: 'free'}}})

beforeEach(async () => {
  await resetDevice()
  fakeDisk()
  server = fakeHost()
  store = fakePlayer()
  toasts.length = 0
  setToastRenderer(({text}) => toasts.push(text))
  engine.subscribeToAllDownloadEvents({id: 'test', callback: event => store.dispatch(handleEngineEvent(event))})
  setCustomer()
  store.dispatch(setNetworkType('wifi'))
  await changeSettings({downloadsNewEpisodes: true, downloadsAllowWiFiOnly: true})
})
afterEach(() => {
  engine.unsubscribeFromAllDownloadEvents('test')
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

const listed = () => store.getState().downloads.downloadedEpisodes.map(({episodeData}) => episodeData.episode.id)
/** Resets the last check, so that the next one sends a request again. */
const resetLastCheck = () => changeSettings({appLastTime: 0})

test.each<[string, string, () => unknown]>([
  ['granted', 'on Wi-Fi', () => undefined],
  ['refused', 'when switched off', () => changeSettings({downloadsNewEpisodes: false})],
  ['refused', 'on another network', () => store.dispatch(setNetworkType('cellular'))],
  ['granted', 'on another network that the user allows', () => [store.dispatch(setNetworkType('cellular')), changeSettings({downloadsAllowWiFiOnly: false})]],
  ['unknown', 'without a network', () => store.dispatch(setIsConnectedAndInternetReachable({isConnectedAndInternetReachable: false}))],
  ['unknown', 'on a network that is too slow to use', () => store.dispatch(setForcedOffline(true))],
  ['unknown', 'before the user is loaded', () => store.dispatch({type: CUSTOMER_SET_CUSTOMER, payload: {customer: {}}})],
])('automatic downloads are %s %s', (permission, _title, change) => {
  change()
  expect(getPermissions(store.getState())).toBe(permission)
})

const now = Date.parse('2024-03-01T12:00:00.000Z')
test.each([
  ['the time when the feature was switched on', {toggleDate: now - 5}, '2024-03-01T11:59:59.995Z'],
  ['the last check', {toggleDate: 0, appLastTime: now - ONE_HOUR}, '2024-03-01T11:00:00.000Z'],
  ['at most five weeks ago', {toggleDate: 0}, '2024-01-26T12:00:00.000Z'],
  ['no date within an hour of the last check', {appLastTime: now - 58 * ONE_MINUTE}, false],
])('the query for new releases starts from %s', (_title, times, date) => expect(calculateQueryDate({now, ...times})).toBe(date))

test('a failed check is made up for by the next one, and no episode is downloaded twice', async () => {
  server.releases = ['a']
  server.refused = ['NewReleaseQuery']
  expect(await store.dispatch(getNewReleases())).toBe(false)
  server.refused = ['GetEpisodeForDownload']
  expect(await store.dispatch(getNewReleases())).toBe(true)
  expect(server.host.fetched).toEqual([])
  server.refused = []
  await Promise.all([store.dispatch(getNewReleases()), store.dispatch(getNewReleases())])
  await expect.poll(listed).toEqual(['a'])
  await resetLastCheck()
  await store.dispatch(getNewReleases())
  expect(server.host.fetched).toEqual(['a.mp3'])
})

test('losing permission cancels automatic downloads until it is granted again, but not the user’s own', async () => {
  server.releases = ['a']
  server.host.isSlow = true
  await store.dispatch(getNewReleases())
  await store.dispatch(downloadEpisode({episodeId: 'b'}))
  store.dispatch(stopNewReleases())
  server.host.isSlow = false
  await expect.poll(listed).toEqual(['b'])
  await store.dispatch(getNewReleases())
  await expect.poll(() => listed().sort()).toEqual(['a', 'b'])
  expect(toasts).toEqual(['Episode successfully downloaded.', 'Episode successfully downloaded.'])
})

test('automatic downloads cancelled by switching the feature off do not return when it is switched on again', async () => {
  server.releases = ['a']
  server.host.isSlow = true
  await store.dispatch(getNewReleases())
  await changeSettings({downloadsNewEpisodes: false})
  store.dispatch(forgetNewReleases())
  server.host.isSlow = false
  await changeSettings({downloadsNewEpisodes: true})
  await store.dispatch(getNewReleases())
  await new Promise(resolve => setTimeout(resolve, 20))
  expect([listed(), await engine.listAssets()]).toEqual([[], {}])
})

test('an episode that the user has deleted is not downloaded automatically again', async () => {
  server.releases = ['a']
  await store.dispatch(getNewReleases())
  await expect.poll(listed).toEqual(['a'])
  await store.dispatch(deleteEpisode({episodeId: 'a'}))
  await store.dispatch(getNewReleases())
  expect(await engine.listAssets()).toEqual({})
  expect(server.host.fetched).toEqual(['a.mp3'])
})

test('a new episode that the user has cancelled is not started again by the running batch', async () => {
  vi.useFakeTimers({toFake: ['setInterval', 'clearInterval']})
  server.releases = ['a', 'b']
  await store.dispatch(getNewReleases())
  server.host.isSlow = true
  // Same as the download button.
  store.dispatch(dropPendingReleases(id => id === 'b'))
  await store.dispatch(downloadEpisode({episodeId: 'b'}))
  engine.cancelDownload('b')
  server.host.isSlow = false
  vi.advanceTimersByTime(5000)
  vi.advanceTimersByTime(5000)
  await expect.poll(listed).toEqual(['a'])
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(listed()).toEqual(['a'])
})

test.each([
  ['a full disk shows a dialog if it also cancels the user’s own downloads', ['b'], [INSUFFICIENT_STORAGE_MODAL_KEY]],
  ['a full disk shows nothing if only automatic downloads are cancelled', [], []],
])('%s', async (_title, requested, notices) => {
  server.releases = ['a']
  server.host.isSlow = true
  await store.dispatch(getNewReleases())
  for (const episodeId of requested) {
    await store.dispatch(downloadEpisode({episodeId}))
    store.dispatch(setDownloadInProgress(episodeId, true))
  }
  store.dispatch(handleEngineEvent({eventType: engine.ENGINE_STATUS_CHANGE, assetID: 'a', DownloadEngineStatus: 3, isMemoryOK: true, isDiskOK: false}))
  expect(Object.keys(store.getState().modal.modals)).toEqual(notices)
})

test.each([
  ['a check for new releases', () => store.dispatch(getNewReleases())],
  ['a press on the download button', () => store.dispatch(downloadEpisode({episodeId: 'a'}))],
])('the response to %s is ignored after the user has signed out', async (_title, request) => {
  const alert = vi.spyOn(alerts, 'show').mockReturnValue()
  server.releases = ['a']
  server.delays = [20]
  const pending = request()
  await store.dispatch(clearUser())
  await pending
  expect([server.host.fetched, alert.mock.calls]).toEqual([[], []])
})

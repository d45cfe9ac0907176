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
import {fakePlayer, takeNewDevice} from '#/testing/fakeWorld'
import {deleteEpisode, downloadEpisode, ONE_HOUR, ONE_MINUTE} from './commands'
import * as engine from './engine'
import {handleEngineEvent} from './engineEvents'
import {calculateQueryDate, forgetNewReleases, getNewReleases, getPermissions, stopNewReleases} from './newReleases'
import {dropPendingReleases} from './pendingReleases'

let server: ReturnType<typeof fakeHost>
let store: ReturnType<typeof fakePlayer>
const toasts: string[] = []

const choose = (settings: {downloadsNewEpisodes?: boolean; downloadsAllowWiFiOnly?: boolean; appLastTime?: number}) =>
  store.dispatch(updateSettings({settingsToUpdate: settings}))
const meetListener = () => store.dispatch({type: CUSTOMER_SET_CUSTOMER, payload: {customer: {user: 'ann', entitlement: 'free'}}})

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  await takeNewDevice()
  fakeDisk()
  server = fakeHost()
  store = fakePlayer()
  toasts.length = 0
  setToastRenderer(({text}) => toasts.push(text))
  engine.subscribeToAllDownloadEvents({id: 'test', callback: event => store.dispatch(handleEngineEvent(event))})
  meetListener()
  store.dispatch(setNetworkType('wifi'))
  await choose({downloadsNewEpisodes: true, downloadsAllowWiFiOnly: true})
})
afterEach(() => {
  engine.unsubscribeFromAllDownloadEvents('test')
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

const listed = () => store.getState().downloads.downloadedEpisodes.map(({episodeData}) => episodeData.episode.id)
/** The next check may ask the server again. */
const anHourLater = () => choose({appLastTime: 0})

test.each<[string, string, () => unknown]>([
  ['granted', 'on Wi-Fi', () => undefined],
  ['refused', 'once switched off', () => choose({downloadsNewEpisodes: false})],
  ['refused', 'on another network', () => store.dispatch(setNetworkType('cellular'))],
  ['granted', 'on another network that the listener allows', () => [store.dispatch(setNetworkType('cellular')), choose({downloadsAllowWiFiOnly: false})]],
  ['unknown', 'without a network', () => store.dispatch(setIsConnectedAndInternetReachable({isConnectedAndInternetReachable: false}))],
  ['unknown', 'on a network that is too slow', () => store.dispatch(setForcedOffline(true))],
  ['unknown', 'before the listener is known', () => store.dispatch({type: CUSTOMER_SET_CUSTOMER, payload: {customer: {}}})],
])('automatic downloads are %s %s', (permission, _when, change) => {
  change()
  expect(getPermissions(store.getState())).toBe(permission)
})

const now = Date.parse('2024-03-01T12:00:00.000Z')
test.each([
  ['the moment of the switch', {toggleDate: now - 5}, '2024-03-01T11:59:59.995Z'],
  ['the last time', {toggleDate: 0, appLastTime: now - ONE_HOUR}, '2024-03-01T11:00:00.000Z'],
  ['five weeks ago at most', {toggleDate: 0}, '2024-01-26T12:00:00.000Z'],
  ['never within the hour', {appLastTime: now - 58 * ONE_MINUTE}, false],
])('releases are looked for from %s', (_from, moments, date) => expect(calculateQueryDate({now, ...moments})).toBe(date))

test('a check that failed catches up, and nothing is fetched twice', async () => {
  server.releases = ['a']
  server.refused = ['NewReleaseQuery']
  expect(await store.dispatch(getNewReleases())).toBe(false)
  server.refused = ['GetEpisodeForDownload']
  expect(await store.dispatch(getNewReleases())).toBe(true)
  expect(server.host.fetched).toEqual([])
  server.refused = []
  await Promise.all([store.dispatch(getNewReleases()), store.dispatch(getNewReleases())])
  await expect.poll(listed).toEqual(['a'])
  await anHourLater()
  await store.dispatch(getNewReleases())
  expect(server.host.fetched).toEqual(['a.mp3'])
})

test('a refusal takes back what came by itself, until it may go on, and leaves the listener what they asked for', async () => {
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

test('new episodes that were under way when the feature was switched off do not come when it is switched on again', async () => {
  server.releases = ['a']
  server.host.isSlow = true
  await store.dispatch(getNewReleases())
  await choose({downloadsNewEpisodes: false})
  store.dispatch(forgetNewReleases())
  server.host.isSlow = false
  await choose({downloadsNewEpisodes: true})
  await store.dispatch(getNewReleases())
  await new Promise(resolve => setTimeout(resolve, 20))
  expect([listed(), await engine.listAssets()]).toEqual([[], {}])
})

test('what the listener has deleted does not come back by itself', async () => {
  server.releases = ['a']
  await store.dispatch(getNewReleases())
  await expect.poll(listed).toEqual(['a'])
  await store.dispatch(deleteEpisode({episodeId: 'a'}))
  await store.dispatch(getNewReleases())
  expect(await engine.listAssets()).toEqual({})
  expect(server.host.fetched).toEqual(['a.mp3'])
})

test('a new episode that the listener has cancelled is not started by the batch behind it', async () => {
  vi.useFakeTimers({toFake: ['setInterval', 'clearInterval']})
  server.releases = ['a', 'b']
  await store.dispatch(getNewReleases())
  server.host.isSlow = true
  // As the button does it.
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
  ['a full disk takes back what the listener asked for too, and says so', ['b'], [INSUFFICIENT_STORAGE_MODAL_KEY]],
  ['a full disk is no news to who has asked for nothing', [], []],
])('%s', async (_promise, asked, notices) => {
  server.releases = ['a']
  server.host.isSlow = true
  await store.dispatch(getNewReleases())
  for (const episodeId of asked) {
    await store.dispatch(downloadEpisode({episodeId}))
    store.dispatch(setDownloadInProgress(episodeId, true))
  }
  store.dispatch(handleEngineEvent({eventType: engine.ENGINE_STATUS_CHANGE, assetID: 'a', DownloadEngineStatus: 3, isMemoryOK: true, isDiskOK: false}))
  expect(Object.keys(store.getState().modal.modals)).toEqual(notices)
})

test.each([
  ['a check', () => store.dispatch(getNewReleases())],
  ['a press', () => store.dispatch(downloadEpisode({episodeId: 'a'}))],
])('the answer to %s of a listener who has left starts nothing, and nobody hears of it', async (_what, ask) => {
  const alert = vi.spyOn(alerts, 'show').mockReturnValue()
  server.releases = ['a']
  server.delays = [20]
  const asking = ask()
  await store.dispatch(clearUser())
  await asking
  expect([server.host.fetched, alert.mock.calls]).toEqual([[], []])
})

import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {DELETING_DOWNLOADS} from '#/core/storage/keys'
import {getAsyncStorageItem, removeAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {clearUser} from '#/data/session/clearUser'
import {setConfig} from '#/data/store/slices/config'
import {cancelDownload, setDownloadInProgress} from '#/data/store/slices/downloads'
import {setNetworkType} from '#/data/store/slices/netInfo'
import {files} from '#/platform/files/files'
import {monitoring} from '#/platform/monitoring/monitoring'
import {setCurrentEpisode} from '#/playback/player/loading'
import {fakeDisk} from '#/testing/fakeDisk'
import {fakeHost} from '#/testing/fakeHost'
import {fakePlayer, resetDevice, signIn} from '#/testing/fakeWorld'
import {deleteEpisode, downloadEpisode, getDownloadedEpisodes, openDownloads, replaceDownload} from './commands'
import {getDownloadedEpisodeDetails} from './downloadedDetails'
import * as engine from './engine'
import {handleEngineEvent} from './engineEvents'
import * as fileStore from './fileStore'
import {getEpisodesPath, getMetadataKey} from './paths'
import {downloadEpisode as storeDownload} from './startDownload'
import './engineStart'

let server: ReturnType<typeof fakeHost>
let store: ReturnType<typeof fakePlayer>
let disk: ReturnType<typeof fakeDisk>

beforeEach(async () => {
  await resetDevice()
  disk = fakeDisk()
  server = fakeHost()
  store = fakePlayer()
  engine.subscribeToAllDownloadEvents({id: 'test', callback: event => store.dispatch(handleEngineEvent(event))})
})
afterEach(() => {
  engine.unsubscribeFromAllDownloadEvents('test')
  vi.unstubAllGlobals()
})

const listed = () => store.getState().downloads.downloadedEpisodes.map(({episodeData}) => episodeData.episode.id)

/** Does the same as the download button. */
function press(episodeId: string, {isBrimolaPlus = false, user = 'ann' as string | null} = {}) {
  const downloading = store.dispatch(downloadEpisode({episodeId, isBrimolaPlus, user}))
  store.dispatch(setDownloadInProgress(engine.getFullAssetID(episodeId, isBrimolaPlus), true))
  return downloading
}
async function download(...episodeIds: string[]) {
  await Promise.all(episodeIds.map(episodeId => press(episodeId)))
  await expect.poll(listed).toEqual(episodeIds)
}

/** Presses cancel once the engine has started. The engine itself is told later. */
const cancelOnStart = () =>
  engine.subscribeToAssetDownloadEvents({
    assetID: 'a',
    callback() {
      engine.unsubscribeFromAssetDownloadEvents({assetID: 'a'})
      store.dispatch(cancelDownload('a'))
    },
  })

test('an asset’s subscribers only receive its own events', async () => {
  const received: string[] = []
  const subscribe = (name: string, asset: {assetID: string; isBrimolaPlus?: boolean; overflow?: boolean}) => {
    engine.subscribeToAssetDownloadEvents({
      ...asset,
      callback: ({eventType, assetID}) => eventType === engine.DOWNLOAD_FINISH && received.push(`${name}: ${assetID}`),
    })
    return () => engine.unsubscribeFromAssetDownloadEvents(asset)
  }
  const unsubscribe = [
    subscribe('first', {assetID: 'a'}),
    subscribe('too late', {assetID: 'a'}),
    subscribe('second', {assetID: 'a', overflow: true}),
    subscribe('plus', {assetID: 'a', isBrimolaPlus: true}),
  ]
  await download('a', 'b')
  expect(received).toEqual(['first: a', 'second: a'])
  for (const stop of unsubscribe) stop()
})

test.each<[string, string, () => void]>([
  ['the episode no longer exists', 'unknown', () => undefined],
  ['the server does not respond', 'a', () => Object.assign(server, {isBroken: true})],
  ['the user may not play the episode', 'a', () => Object.assign(server.episodes[0] ?? {}, {media: []})],
  ['the media server rejects the request', 'a', () => Object.assign(server.episodes[0] ?? {}, {media: [{url: {url: 'https://host.example/refused.mp3'}}]})],
  ['the ID is not a valid folder name', '..', () => undefined],
  ['it is cancelled while the episode is being fetched', 'a', () => setTimeout(() => store.dispatch(cancelDownload('a')), 5)],
  ['it is cancelled just before it has finished', 'a', cancelOnStart],
])('the download button returns to normal when %s', async (_title, episodeId, prepare) => {
  server.delays = [20]
  prepare()
  await press(episodeId)
  await expect.poll(() => store.getState().downloads.downloadsInProgress[episodeId]).toMatchObject({downloadInProgress: false, hasCancelledDownload: false})
  await expect.poll(() => engine.listAssets()).toEqual({})
})

test.each<[string, () => Promise<unknown>]>([
  ['deleting an account', () => fileStore.deleteDownloadsOf('ann')],
  ['deleting the episodes', () => Promise.all(['a', 'b'].map(episodeId => store.dispatch(deleteEpisode({episodeId}))))],
])('%s removes the user’s downloads, but keeps those that another user has too', async (_title, remove) => {
  server.progress['ann-b'] = 50
  await download('a', 'b')
  expect(await fileStore.getDownloadedEpisodeData('b')).toContain('ann-b')
  await press('b', {user: 'ben'})
  await expect.poll(() => files.exists(getEpisodesPath('ben'))).toBe(true)
  await remove()
  expect(Object.keys(await engine.listAssets())).toEqual(['b'])
  expect([await fileStore.getDownloadedEpisodeData('a'), await fileStore.readDownloadedEpisodes()]).toEqual([null, []])
  expect(await fileStore.getDownloadedEpisodeData('b')).toContain('"id":"b"')
  expect(await fileStore.getDownloadedEpisodeData('b')).not.toContain('ann-b')
})

test('a cancelled download does not appear again when another user downloads the episode', async () => {
  server.host.isSlow = true
  await press('a')
  engine.cancelDownload('a')
  await store.dispatch(clearUser())
  server.host.isSlow = false
  await signIn('ben')
  await press('a', {user: 'ben'})
  await expect.poll(listed).toEqual(['a'])
  await signIn('ann')
  expect(await fileStore.readDownloadedEpisodes()).toEqual([])
  await signIn('ben')
  await store.dispatch(deleteEpisode({episodeId: 'a'}))
  expect(await engine.listAssets()).toEqual({})
})

test('the log of a download whose artwork is missing does not identify the user', async () => {
  const log = vi.spyOn(monitoring, 'logMessage')
  await download('a')
  const logged = log.mock.calls.map(([message, , properties]) => JSON.stringify([message, properties]))
  expect(logged).toContainEqual(expect.stringContaining('The episode has no artwork'))
  expect(logged.filter(text => /\bann\b/.test(text))).toEqual([])
})

test('cancelling a download leaves nothing in the user’s list, not even another user’s copy', async () => {
  await download('a')
  await signIn('ben')
  Object.assign(server.episodes[0] ?? {}, {images: [{url: 'https://host.example/a.png', width: 1400}]})
  server.host.isSlow = true
  const downloading = press('a', {isBrimolaPlus: true, user: 'ben'})
  await expect.poll(() => server.host.fetched).toEqual(['a.mp3', 'a.png', 'plus/a.mp3'])
  await store.dispatch(getDownloadedEpisodes())
  expect(listed()).toEqual([])
  engine.cancelDownload('a', true)
  server.host.isSlow = false
  await downloading
  expect([await files.list(getEpisodesPath('ben')), await fileStore.readDownloadedEpisodes()]).toEqual([[], []])
  await signIn('ann')
  expect(await fileStore.readDownloadedEpisodes()).toHaveLength(1)
})

test.each(['{"episode": {"id', 'null', '{}'])('a damaged record (%s) hides only its own episode, and downloading it again repairs it', async text => {
  await download('a', 'b')
  await setAsyncStorageItem(getMetadataKey('a'), text, false)
  await store.dispatch(getDownloadedEpisodes())
  expect([listed(), (await fileStore.readRecords()).length]).toEqual([['b'], 1])
  await press('a')
  await expect.poll(listed).toEqual(['a', 'b'])
})

test('a file that cannot be played is downloaded again once, and kept until the server responds', async () => {
  await download('a')
  const replace = () => store.dispatch(replaceDownload({episodeId: 'a'}))
  const fetched = () => server.host.fetched.length
  await replace()
  expect(fetched()).toBe(1) // "Wi-Fi only" is on, and the network type is unknown
  store.dispatch(setNetworkType('wifi'))
  server.isBroken = true
  await replace()
  expect([fetched(), listed()]).toEqual([1, ['a']])
  server.isBroken = false
  await replace()
  await expect.poll(fetched).toBe(2)
  await expect.poll(listed).toEqual(['a'])
  await replace()
  expect(Object.keys(await engine.listAssets())).toEqual(['a'])
})

test('two episodes deleted in quick succession both stay deleted', async () => {
  await download('a', 'b', 'c')
  await Promise.all(['a', 'b'].map(episodeId => store.dispatch(deleteEpisode({episodeId}))))
  expect(listed()).toEqual(['c'])
  expect(Object.keys(await engine.listAssets())).toEqual(['c'])
})

test('an episode that is downloaded again during its deletion is complete', async () => {
  await download('a')
  const {remove} = files
  vi.spyOn(files, 'remove').mockImplementationOnce(async path => {
    await new Promise(resolve => setTimeout(resolve, 50))
    await remove(path)
  })
  await Promise.all([store.dispatch(deleteEpisode({episodeId: 'a'})), press('a')])
  await expect.poll(listed).toEqual(['a'])
  expect([Object.keys(await engine.listAssets()), (await fileStore.readRecords()).length]).toEqual([['a'], 1])
})

test.each<[string, () => Promise<unknown>, string[]]>([
  ['restore an episode that is deleted meanwhile', () => store.dispatch(deleteEpisode({episodeId: 'a'})), ['b']],
  ['miss an episode that arrives meanwhile', () => press('c'), ['a', 'b', 'c']],
])('a slow read of the list does not %s', async (_title, change, expected) => {
  await download('a', 'b')
  let release = () => {}
  const held = new Promise<void>(resolve => {
    release = resolve
  })
  disk.delay = name => (name === 'b' ? held : undefined)
  const reading = store.dispatch(getDownloadedEpisodes())
  await new Promise(resolve => setTimeout(resolve, 5)) // "a" has been read by now
  disk.delay = () => undefined
  await change()
  await new Promise(resolve => setTimeout(resolve, 20)) // a second read has finished, or waits for the first one
  release()
  await reading
  await expect.poll(listed).toEqual(expected)
})

test('saving progress during a deletion does not restore the record', async () => {
  await download('a')
  const updater = vi.fn(async record => record)
  const updating = fileStore.updateEpisodeData({id: 'a', updater})
  const deleting = fileStore.deleteEpisode({episodeId: 'a'})
  await Promise.all([updating, deleting, fileStore.updateEpisodeData({id: 'a', updater})])
  expect(await fileStore.getDownloadedEpisodeData('a')).toBeNull()
  expect(updater).toHaveBeenCalledTimes(1)
})

test('an ID that is not a valid folder name cannot affect other folders', async () => {
  await download('a', 'b')
  await fileStore.deleteEpisode({episodeId: '..'})
  await fileStore.updateEpisodeData({id: '../', updater: record => record})
  expect(await storeDownload({episodeId: '..', user: 'ann', isBrimolaPlus: false, options: {seriesSmallImageSize: 200}})).toBe(false)
  await store.dispatch(getDownloadedEpisodes())
  expect(listed()).toEqual(['a', 'b'])
})

test('users of different tiers each play their own copy, and deleting the episode removes both', async () => {
  const play = async (isBrimolaPlus: boolean) => {
    const {downloadedEpisodes} = store.getState().downloads
    return (await getDownloadedEpisodeDetails({episodeID: 'a', downloadedEpisodes, isBrimolaPlus})).url
  }
  await download('a')
  expect(await play(true)).toBe('/documents/downloadEngine/a/media.mp3')
  await press('a', {isBrimolaPlus: true})
  await expect.poll(() => play(true)).toBe('/documents/downloadEngine/a-plus/media.mp3')
  expect(await play(false)).toBe('/documents/downloadEngine/a/media.mp3')
  expect(listed()).toEqual(['a'])
  await store.dispatch(deleteEpisode({episodeId: 'a'}))
  expect(await engine.listAssets()).toEqual({})
})

test.each([
  ['includes the video', true, 'plus/a.m3u8'],
  ['includes only the audio if the device cannot store the video stream', false, 'plus/a.mp3'],
])('a download %s', async (_title, keepsStreams, expected) => {
  const {video} = store.getState().config
  store.dispatch(setConfig({video: {...video, alternativeHlsDownloadDomains: ['host.example']}}))
  const urls = ['plus/a.mp3', 'plus/a.m3u8'].map(path => `https://host.example/${path}`)
  Object.assign(server.episodes[0] ?? {}, {mediaPlus: [{url: {url: urls[0]}}, {url: {url: urls[1], featureName: 'video'}}]})
  vi.spyOn(engine, 'keepsStreams').mockReturnValueOnce(keepsStreams)
  await press('a', {isBrimolaPlus: true})
  await expect.poll(() => server.host.fetched).toContain(expected)
  await engine.cancelAllPendingDownloads()
})

test('an episode that is opened before the list of downloads was read still plays from the device', async () => {
  await download('a')
  const nextStart = fakePlayer()
  await nextStart.dispatch(setCurrentEpisode({episodeID: 'a'}))
  await expect.poll(() => nextStart.element.source).toBe('/documents/downloadEngine/a/media.mp3')
})

test('a download that was running when the app closed is shown as in progress at the next start', async () => {
  server.host.isSlow = true
  await press('a')
  const nextStart = fakePlayer()
  await nextStart.dispatch(openDownloads())
  server.host.isSlow = false
  expect(nextStart.getState().downloads.downloadsInProgress).toMatchObject({a: {downloadInProgress: true}})
  await expect.poll(listed).toEqual(['a'])
})

test('deleting all downloads continues at the next start if the app was closed meanwhile', async () => {
  await download('a', 'b')
  await Promise.all([setAsyncStorageItem(DELETING_DOWNLOADS, true), removeAsyncStorageItem(getMetadataKey('a'))])
  await store.dispatch(openDownloads())
  expect([listed(), await engine.listAssets(), await getAsyncStorageItem(DELETING_DOWNLOADS)]).toEqual([[], {}, null])
})

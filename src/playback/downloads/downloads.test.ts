import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {DELETING_DOWNLOADS} from '#/core/storage/keys'
import {getAsyncStorageItem, removeAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {clearUser} from '#/data/session/clearUser'
import {setConfig} from '#/data/store/slices/config'
import {cancelDownload, setDownloadInProgress} from '#/data/store/slices/downloads'
import {setNetworkType} from '#/data/store/slices/netInfo'
import {files} from '#/platform/files/files'
import {setCurrentEpisode} from '#/playback/player/loading'
import {fakeDisk} from '#/testing/fakeDisk'
import {fakeHost} from '#/testing/fakeHost'
import {fakePlayer, signIn, takeNewDevice} from '#/testing/fakeWorld'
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
const {warn, error} = console

beforeEach(async () => {
  Object.assign(console, {warn: () => undefined, error: () => undefined})
  await takeNewDevice()
  disk = fakeDisk()
  server = fakeHost()
  store = fakePlayer()
  engine.subscribeToAllDownloadEvents({id: 'test', callback: event => store.dispatch(handleEngineEvent(event))})
})
afterEach(() => {
  engine.unsubscribeFromAllDownloadEvents('test')
  vi.unstubAllGlobals()
  Object.assign(console, {warn, error})
})

const listed = () => store.getState().downloads.downloadedEpisodes.map(({episodeData}) => episodeData.episode.id)

/** As the button does it. */
function press(episodeId: string, {isBrimolaPlus = false, user = 'ann' as string | null} = {}) {
  const downloading = store.dispatch(downloadEpisode({episodeId, isBrimolaPlus, user}))
  store.dispatch(setDownloadInProgress(engine.getFullAssetID(episodeId, isBrimolaPlus), true))
  return downloading
}
async function keep(...episodeIds: string[]) {
  await Promise.all(episodeIds.map(episodeId => press(episodeId)))
  await expect.poll(listed).toEqual(episodeIds)
}

test.each<[string, string, () => void]>([
  ['the episode is gone', 'unknown', () => undefined],
  ['the server does not answer', 'a', () => Object.assign(server, {isBroken: true})],
  ['there is nothing to hear for this listener', 'a', () => Object.assign(server.episodes[0] ?? {}, {media: []})],
  ['the media host refuses', 'a', () => Object.assign(server.episodes[0] ?? {}, {media: [{url: {url: 'https://host.example/refused.mp3'}}]})],
  ['the id names no folder', '..', () => undefined],
  ['it is cancelled before the episode is there', 'a', () => setTimeout(() => store.dispatch(cancelDownload('a')), 5)],
])('no button spins for ever when %s', async (_reason, episodeId, prepare) => {
  server.delays = [20]
  prepare()
  await press(episodeId)
  await expect.poll(() => store.getState().downloads.downloadsInProgress[episodeId]).toMatchObject({downloadInProgress: false, hasCancelledDownload: false})
  expect(await engine.listAssets()).toEqual({})
})

test.each<[string, () => Promise<unknown>]>([
  ['who leaves for good', () => fileStore.deleteDownloadsOf('ann')],
  ['who deletes them', () => Promise.all(['a', 'b'].map(episodeId => store.dispatch(deleteEpisode({episodeId}))))],
])('%s takes their downloads along, but not those that somebody else has too', async (_who, remove) => {
  server.progress['ann-b'] = 50
  await keep('a', 'b')
  expect(await fileStore.getDownloadedEpisodeData('b')).toContain('ann-b')
  await press('b', {user: 'ben'})
  await expect.poll(() => files.exists(getEpisodesPath('ben'))).toBe(true)
  await remove()
  expect(Object.keys(await engine.listAssets())).toEqual(['b'])
  expect([await fileStore.getDownloadedEpisodeData('a'), await fileStore.readDownloadedEpisodes()]).toEqual([null, []])
  expect(await fileStore.getDownloadedEpisodeData('b')).toContain('"id":"b"')
  expect(await fileStore.getDownloadedEpisodeData('b')).not.toContain('ann-b')
})

test('what a listener has cancelled is not theirs when the next one downloads it', async () => {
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

test('who cancels a download keeps nothing of it, not even another listener’s copy', async () => {
  await keep('a')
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

test.each(['{"episode": {"id', 'null', '{}'])('a damaged record (%s) takes only itself away, and the next press mends it', async text => {
  await keep('a', 'b')
  await setAsyncStorageItem(getMetadataKey('a'), text, false)
  await store.dispatch(getDownloadedEpisodes())
  expect([listed(), (await fileStore.readRecords()).length]).toEqual([['b'], 1])
  await press('a')
  await expect.poll(listed).toEqual(['a', 'b'])
})

test('a file that does not play is fetched again, once, and not before the server answers', async () => {
  await keep('a')
  const replace = () => store.dispatch(replaceDownload({episodeId: 'a'}))
  const fetched = () => server.host.fetched.length
  await replace()
  expect(fetched()).toBe(1) // "Wi-Fi only", and the network is not known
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

test('two episodes deleted quickly one after the other both stay away', async () => {
  await keep('a', 'b', 'c')
  await Promise.all(['a', 'b'].map(episodeId => store.dispatch(deleteEpisode({episodeId}))))
  expect(listed()).toEqual(['c'])
  expect(Object.keys(await engine.listAssets())).toEqual(['c'])
})

test.each<[string, () => Promise<unknown>, string[]]>([
  ['bring back what is deleted', () => store.dispatch(deleteEpisode({episodeId: 'a'})), ['b']],
  ['hide what arrives', () => press('c'), ['a', 'b', 'c']],
])('a list that is being read does not %s meanwhile', async (_promise, change, expected) => {
  await keep('a', 'b')
  let goOn = () => {}
  const held = new Promise<void>(resolve => {
    goOn = resolve
  })
  disk.delay = name => (name === 'b' ? held : undefined)
  const reading = store.dispatch(getDownloadedEpisodes())
  await new Promise(resolve => setTimeout(resolve, 5)) // by now "a" has been read
  disk.delay = () => undefined
  await change()
  await new Promise(resolve => setTimeout(resolve, 20)) // whoever reads it anew is done, or waits
  goOn()
  await reading
  await expect.poll(listed).toEqual(expected)
})

test('progress that is saved during a deletion does not bring the record back', async () => {
  await keep('a')
  const updater = vi.fn(async record => record)
  const updating = fileStore.updateEpisodeData({id: 'a', updater})
  const deleting = fileStore.deleteEpisode({episodeId: 'a'})
  await Promise.all([updating, deleting, fileStore.updateEpisodeData({id: 'a', updater})])
  expect(await fileStore.getDownloadedEpisodeData('a')).toBeNull()
  expect(updater).toHaveBeenCalledTimes(1)
})

test('an id that names no folder never reaches the folders of others', async () => {
  await keep('a', 'b')
  await fileStore.deleteEpisode({episodeId: '..'})
  await fileStore.updateEpisodeData({id: '../', updater: record => record})
  expect(await storeDownload({episodeId: '..', user: 'ann', isBrimolaPlus: false, options: {seriesSmallImageSize: 200}})).toBe(false)
  await store.dispatch(getDownloadedEpisodes())
  expect(listed()).toEqual(['a', 'b'])
})

test('who shares a download with a listener of the other tier plays their own copy, and both go with the episode', async () => {
  const play = async (isBrimolaPlus: boolean) => {
    const {downloadedEpisodes} = store.getState().downloads
    return (await getDownloadedEpisodeDetails({episodeID: 'a', downloadedEpisodes, isBrimolaPlus})).url
  }
  await keep('a')
  expect(await play(true)).toBe('/documents/downloadEngine/a/media.mp3')
  await press('a', {isBrimolaPlus: true})
  await expect.poll(() => play(true)).toBe('/documents/downloadEngine/a-plus/media.mp3')
  expect(await play(false)).toBe('/documents/downloadEngine/a/media.mp3')
  expect(listed()).toEqual(['a'])
  await store.dispatch(deleteEpisode({episodeId: 'a'}))
  expect(await engine.listAssets()).toEqual({})
})

test.each([
  ['brings a film along', true, 'plus/a.m3u8'],
  ['brings the sound of a film that the device cannot keep', false, 'plus/a.mp3'],
])('a download %s', async (_promise, keepsStreams, expected) => {
  const {video} = store.getState().config
  store.dispatch(setConfig({video: {...video, alternativeHlsDownloadDomains: ['host.example']}}))
  const urls = ['plus/a.mp3', 'plus/a.m3u8'].map(path => `https://host.example/${path}`)
  Object.assign(server.episodes[0] ?? {}, {mediaPlus: [{url: {url: urls[0]}}, {url: {url: urls[1], featureName: 'video'}}]})
  vi.spyOn(engine, 'keepsStreams').mockReturnValueOnce(keepsStreams)
  await press('a', {isBrimolaPlus: true})
  await expect.poll(() => server.host.fetched).toContain(expected)
  await engine.cancelAllPendingDownloads()
})

test('an episode that opens before anybody has looked at the downloads plays from the device all the same', async () => {
  await keep('a')
  const nextStart = fakePlayer()
  await nextStart.dispatch(setCurrentEpisode({episodeID: 'a'}))
  await expect.poll(() => nextStart.element.source).toBe('/documents/downloadEngine/a/media.mp3')
})

test('a download that has not arrived when the application ends is shown as on its way at the next start', async () => {
  server.host.isSlow = true
  await press('a')
  const nextStart = fakePlayer()
  await nextStart.dispatch(openDownloads())
  server.host.isSlow = false
  expect(nextStart.getState().downloads.downloadsInProgress).toMatchObject({a: {downloadInProgress: true}})
  await expect.poll(listed).toEqual(['a'])
})

test('a deletion of everything that the end of the application cut short is finished at the next start', async () => {
  await keep('a', 'b')
  await Promise.all([setAsyncStorageItem(DELETING_DOWNLOADS, true), removeAsyncStorageItem(getMetadataKey('a'))])
  await store.dispatch(openDownloads())
  expect([listed(), await engine.listAssets(), await getAsyncStorageItem(DELETING_DOWNLOADS)]).toEqual([[], {}, null])
})

import {beforeEach, expect, test, vi} from 'vitest'
import {emptyDisk} from '#/testing/fakeDisk'
import type {Report} from '../network/contract'
import type {DownloadEngine, EngineEvent} from './contract'

const MEDIA = 'http://media/1.mp3'
let ranges: (string | undefined)[]
let broken: 'cut' | 'refused' | 'endless' | null
let content: string
/** Content that replaces the file after its next HEAD request. */
let nextContent: string | null
/** Response bodies to send instead of the file, once each. */
let wrongBodies: string[]

type RequestOptions = {method?: string; headers?: Record<string, string>; signal?: AbortSignal}

/** A media host with files of ten bytes. */
async function respond(url: string, {method, headers = {}, signal}: RequestOptions = {}) {
  if (!url.startsWith('http://media/')) return new Response()
  const ETag = `"${content.slice(1)}"`
  if (method === 'HEAD') {
    content = nextContent ?? content
    nextContent = null
    return new Response(null, {headers: {ETag}})
  }
  const from = (headers['If-Range'] ?? ETag) === ETag ? Number(/\d+/.exec(headers.Range ?? '')?.[0] ?? 0) : 0
  ranges.push(headers.Range)
  if (broken === 'refused') return new Response(null, {status: 403})
  const wrongBody = wrongBodies.shift()
  if (wrongBody !== undefined) return new Response(wrongBody)
  const bytes = new TextEncoder().encode(content).slice(from, broken ? from + 4 : 10)
  const body = new ReadableStream({
    start(controller) {
      controller.enqueue(bytes)
      if (broken !== 'endless') controller.close()
      signal?.addEventListener('abort', () => controller.error(signal.reason))
    },
  })
  // The response to a range request has no Content-Length, even if it is the whole file.
  return new Response(body, {status: from ? 206 : 200, headers: headers.Range ? {'Content-Range': `bytes ${from}-9/10`} : {'Content-Length': '10'}})
}

let engine: DownloadEngine
let events: string[]

/** Restarts the application with the data that it has stored. */
async function start() {
  const {keyValue: before} = await import('../keyValue/keyValue')
  const stored = await Promise.all((await before.keys()).map(async key => [key, (await before.read(key)) ?? ''] as const))
  vi.resetModules()
  const {keyValue} = await import('../keyValue/keyValue')
  for (const [key, text] of stored) await keyValue.write(key, text)
  engine = (await import('./downloadEngine')).downloadEngine
  events = []
  const recordEvents = (name: string) =>
    engine.on(name, ({assetID, isDiskOK}: EngineEvent) => events.push(`${name} ${assetID}${isDiskOK === false ? ', disk full' : ''}`))
  for (const name of [
    'downloadEngineDidFinishDownloadingAsset',
    'downloadEngineDidEncounterErrorForAsset',
    'downloadAssetCancelled',
    'downloadEngineStatusChange',
  ])
    recordEvents(name)
  await engine.startEngine('', '', '')
}

beforeEach(async () => {
  const root = emptyDisk()
  vi.stubGlobal('navigator', {onLine: true, storage: {getDirectory: async () => root}})
  vi.stubGlobal('fetch', respond)
  ranges = []
  broken = null
  content = '\x00123456789'
  nextContent = null
  wrongBodies = []
  await start()
  await engine.deleteAllDownloads()
})

const expectEvents = (...expected: string[]) => vi.waitFor(() => expect(events).toEqual(expected), 5000)

const online: Report = {isConnected: true, isInternetReachable: true, type: 'wifi', details: null}
test.each<[string, (notify: () => void) => void]>([
  ['in a browser', queueMicrotask],
  ['on a phone, which reports its network synchronously', notify => notify()],
])('a download resumes where the connection broke, %s', async (_where, schedule) => {
  const {network} = await import('../network/network')
  vi.spyOn(network, 'onReport').mockImplementation(cb => {
    schedule(() => cb(online))
    return () => undefined
  })
  broken = 'cut'
  engine.download(MEDIA, '1', '')
  await vi.waitFor(() => expect(ranges).toHaveLength(1))
  expect(await engine.listAssets()).toEqual({})
  broken = null
  await expectEvents('downloadEngineDidFinishDownloadingAsset 1')
  expect(ranges).toEqual([undefined, 'bytes=4-'])
  expect(await engine.getAssetProperties('1')).toMatchObject({contentType: 'FILE_IDENTIFIER', size: 10})
})

test.each([
  ['is requested again', false, 2],
  ['is left to the system where that continues it', true, 1],
])('a download that receives nothing for a while, as in a tunnel, %s', async (_title, resumesDownloads, requests) => {
  const {files} = await import('../files/files')
  vi.spyOn(files, 'resumesDownloads', 'get').mockReturnValue(resumesDownloads)
  vi.useFakeTimers({shouldAdvanceTime: true})
  broken = 'endless'
  engine.download(MEDIA, '1', '')
  await vi.waitFor(() => expect(ranges).toHaveLength(1))
  await vi.advanceTimersByTimeAsync(35_000)
  vi.useRealTimers()
  expect(ranges).toHaveLength(requests)
  engine.cancelDownload('1')
  await expectEvents('downloadAssetCancelled 1')
})

const stored = async (id: string) => {
  const {files} = await import('../files/files')
  return new TextDecoder().decode(await files.head((await engine.getAssetProperties(id))?.filePath ?? ''))
}

const CHANGED = '\x00abcdefghi'
test.each<[string, () => void]>([
  ['before it is resumed', () => (content = CHANGED)],
  ['right after its version was checked', () => (nextContent = CHANGED)],
])('a file that changes %s is not assembled from both versions', async (_when, change) => {
  broken = 'cut'
  engine.download(MEDIA, '1', '')
  await vi.waitFor(() => expect(ranges).toHaveLength(1))
  broken = null
  change()
  await expectEvents('downloadEngineDidFinishDownloadingAsset 1')
  expect(await stored('1')).toBe(CHANGED)
})

test('a response that is neither audio nor video is requested again', async () => {
  wrongBodies = ['', '<html>Log in</html>', '{"message": "Busy"}']
  const ids = wrongBodies.map((_, index) => `${index}`)
  await engine.setDownloadRateLimits(3, 3, 3)
  for (const id of ids) engine.download(MEDIA, id, '')
  await vi.waitFor(() => expect(events).toHaveLength(3), 5000)
  expect(await Promise.all(ids.map(stored))).toEqual(ids.map(() => content))
})

test('a stream is complete even if only half of its playlist arrives first', async () => {
  const playlist = ['#EXTM3U', '#EXTINF:4', '1.ts', '#EXTINF:4', '2.ts', '#EXT-X-ENDLIST']
  wrongBodies = [playlist.slice(0, 3).join('\n'), playlist.join('\n')]
  engine.downloadHLS('http://media/1.m3u8', '1', '', 3_000_000)
  await expectEvents('downloadEngineDidFinishDownloadingAsset 1')
  expect(await engine.getAssetProperties('1')).toMatchObject({size: 20})
})

test('a damaged record does not affect the others', async () => {
  for (const id of ['a', 'b']) engine.download(MEDIA, id, '')
  await expectEvents('downloadEngineDidFinishDownloadingAsset a', 'downloadEngineDidFinishDownloadingAsset b')
  const {keyValue} = await import('../keyValue/keyValue')
  await keyValue.write('downloadEngine/a', '{"id": "a", "url')
  expect(Object.keys(await engine.listAssets())).toEqual(['b'])
  await start()
  engine.download(MEDIA, 'a', '')
  await expectEvents('downloadEngineDidFinishDownloadingAsset a')
  expect(Object.keys(await engine.listAssets())).toEqual(['b', 'a'])
})

test('a download continues after a restart', async () => {
  broken = 'endless'
  engine.download(MEDIA, '1', '')
  await vi.waitFor(() => expect(ranges).toHaveLength(1))
  broken = null
  await start()
  expect(await engine.getAssetStatus('1')).not.toBe(0)
  await expectEvents('downloadEngineDidFinishDownloadingAsset 1')
})

test('each cancelled download is reported once and can be started again, a finished one stays', async () => {
  engine.download(MEDIA, 'finished', '')
  await expectEvents('downloadEngineDidFinishDownloadingAsset finished')
  broken = 'endless'
  engine.download(MEDIA, 'running', '')
  engine.download(MEDIA, 'waiting', '')
  await vi.waitFor(() => expect(ranges).toHaveLength(2))
  engine.download(MEDIA, 'new', '')
  events = []
  engine.cancelDownload('finished')
  engine.cancelDownload('running')
  await engine.cancelAllPendingDownloads()
  const cancelled = ['running', 'new', 'waiting'].map(id => `downloadAssetCancelled ${id}`)
  await expectEvents(...cancelled)
  broken = null
  engine.download(MEDIA, 'running', '')
  await expectEvents(...cancelled, 'downloadEngineDidFinishDownloadingAsset running')
  expect(Object.keys(await engine.listAssets())).toEqual(['finished', 'running'])
})

test('a download that is started again while its files are being deleted waits for that', async () => {
  broken = 'endless'
  engine.download(MEDIA, '1', '')
  await vi.waitFor(() => expect(ranges).toHaveLength(1))
  broken = null
  const {files} = await import('../files/files')
  const {remove} = files
  const removing = vi.spyOn(files, 'remove').mockImplementationOnce(async path => {
    await new Promise(resolve => setTimeout(resolve, 50))
    await remove(path)
  })
  engine.cancelDownload('1')
  engine.download(MEDIA, '1', '')
  await expectEvents('downloadAssetCancelled 1', 'downloadEngineDidFinishDownloadingAsset 1')
  await removing.mock.results[0]?.value
  expect(await stored('1')).toBe(content)
})

test('a refused download fails immediately; a full disk pauses it until there is free space', async () => {
  broken = 'refused'
  engine.download(MEDIA, '1', '')
  await expectEvents('downloadEngineDidEncounterErrorForAsset 1')
  broken = null
  const {devices} = await import('../devices/devices')
  devices?.downloads.set({diskFull: true})
  engine.download(MEDIA, '2', '')
  await expectEvents('downloadEngineDidEncounterErrorForAsset 1', 'downloadEngineStatusChange 2, disk full')
  devices?.downloads.set({diskFull: false})
  engine.onResume()
  await expectEvents('downloadEngineDidEncounterErrorForAsset 1', 'downloadEngineStatusChange 2, disk full', 'downloadEngineDidFinishDownloadingAsset 2')
})

test('stored streams are found by the URL that the engine returns', async () => {
  const {localPath} = await import('../files/localPath.web')
  expect(localPath(await engine.getOfflineHLSURL('../1'))).toBe('/documents/downloadEngine/~2e~2e~2f1/index.m3u8')
})

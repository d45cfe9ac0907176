import {beforeEach, expect, test, vi} from 'vitest'
import {emptyDisk} from '#/testing/fakeDisk'
import type {Report} from '../network/contract'
import type {DownloadEngine, EngineEvent} from './contract'

const MEDIA = 'http://media/1.mp3'
let ranges: (string | undefined)[]
let broken: 'cut' | 'refused' | 'endless' | null

/** A media host with files of ten bytes. */
async function answer(url: string, {headers = {}, signal}: {headers?: Record<string, string>; signal?: AbortSignal} = {}) {
  if (!url.startsWith('http://media/')) return new Response()
  const from = Number(/\d+/.exec(headers.Range ?? '')?.[0] ?? 0)
  ranges.push(headers.Range)
  if (broken === 'refused') return new Response(null, {status: 403})
  const bytes = new TextEncoder().encode('0123456789').slice(from, broken ? from + 4 : 10)
  const body = new ReadableStream({
    start(controller) {
      controller.enqueue(bytes)
      if (broken !== 'endless') controller.close()
      signal?.addEventListener('abort', () => controller.error(signal.reason))
    },
  })
  return new Response(body, {status: from ? 206 : 200, headers: {'Content-Length': '10', 'Content-Range': `bytes ${from}-9/10`}})
}

let engine: DownloadEngine
let events: string[]

/** The application starts and finds what it has stored. */
async function start() {
  const {keyValue: before} = await import('../keyValue/keyValue')
  const stored = await Promise.all((await before.keys()).map(async key => [key, (await before.read(key)) ?? ''] as const))
  vi.resetModules()
  const {keyValue} = await import('../keyValue/keyValue')
  for (const [key, text] of stored) await keyValue.write(key, text)
  engine = (await import('./downloadEngine')).downloadEngine
  events = []
  const note = (name: string) =>
    engine.on(name, ({assetID, isDiskOK}: EngineEvent) => events.push(`${name} ${assetID}${isDiskOK === false ? ', disk full' : ''}`))
  for (const name of [
    'downloadEngineDidFinishDownloadingAsset',
    'downloadEngineDidEncounterErrorForAsset',
    'downloadAssetCancelled',
    'downloadEngineStatusChange',
  ])
    note(name)
  await engine.startEngine('', '', '')
}

beforeEach(async () => {
  const root = emptyDisk()
  vi.stubGlobal('navigator', {onLine: true, storage: {getDirectory: async () => root}})
  vi.stubGlobal('fetch', answer)
  ranges = []
  broken = null
  await start()
  await engine.deleteAllDownloads()
})

const happened = (...expected: string[]) => vi.waitFor(() => expect(events).toEqual(expected), 5000)

const online: Report = {isConnected: true, isInternetReachable: true, type: 'wifi', details: null}
test.each<[string, (tell: () => void) => void]>([
  ['in a browser', queueMicrotask],
  ['on a phone, which reports its network at once', tell => tell()],
])('a connection that breaks costs only what had not arrived, %s', async (_where, when) => {
  const {network} = await import('../network/network')
  vi.spyOn(network, 'onReport').mockImplementation(cb => {
    when(() => cb(online))
    return () => undefined
  })
  broken = 'cut'
  engine.download(MEDIA, '1', '')
  await vi.waitFor(() => expect(ranges).toHaveLength(1))
  expect(await engine.listAssets()).toEqual({})
  broken = null
  await happened('downloadEngineDidFinishDownloadingAsset 1')
  expect(ranges).toEqual([undefined, 'bytes=4-'])
  expect(await engine.getAssetProperties('1')).toMatchObject({contentType: 'FILE_IDENTIFIER', size: 10})
})

test('a download goes on after a restart', async () => {
  broken = 'endless'
  engine.download(MEDIA, '1', '')
  await vi.waitFor(() => expect(ranges).toHaveLength(1))
  broken = null
  await start()
  expect(await engine.getAssetStatus('1')).not.toBe(0)
  await happened('downloadEngineDidFinishDownloadingAsset 1')
})

test('each cancelled download is told once, a finished one stays, and the next press begins anew', async () => {
  engine.download(MEDIA, 'finished', '')
  await happened('downloadEngineDidFinishDownloadingAsset finished')
  broken = 'endless'
  engine.download(MEDIA, 'running', '')
  engine.download(MEDIA, 'waiting', '')
  await vi.waitFor(() => expect(ranges).toHaveLength(2))
  events = []
  engine.cancelDownload('finished')
  engine.cancelDownload('running')
  await engine.cancelAllPendingDownloads()
  await happened('downloadAssetCancelled running', 'downloadAssetCancelled waiting')
  broken = null
  engine.download(MEDIA, 'running', '')
  await happened('downloadAssetCancelled running', 'downloadAssetCancelled waiting', 'downloadEngineDidFinishDownloadingAsset running')
  expect(Object.keys(await engine.listAssets())).toEqual(['finished', 'running'])
})

test('a refusal is told at once; a full disk waits for room', async () => {
  broken = 'refused'
  engine.download(MEDIA, '1', '')
  await happened('downloadEngineDidEncounterErrorForAsset 1')
  broken = null
  const {devices} = await import('../devices/devices')
  devices?.downloads.set({diskFull: true})
  engine.download(MEDIA, '2', '')
  await happened('downloadEngineDidEncounterErrorForAsset 1', 'downloadEngineStatusChange 2, disk full')
  devices?.downloads.set({diskFull: false})
  engine.onResume()
  await happened('downloadEngineDidEncounterErrorForAsset 1', 'downloadEngineStatusChange 2, disk full', 'downloadEngineDidFinishDownloadingAsset 2')
})

test('stored streams are found by the address that the engine gives them', async () => {
  const {localPath} = await import('../files/localPath.web')
  expect(localPath(await engine.getOfflineHLSURL('../1'))).toBe('/documents/downloadEngine/~2e~2e~2f1/index.m3u8')
})

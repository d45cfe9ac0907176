import {serverNow} from '../clock/clock'
import {files} from '../files/files'
import {type Asset, folderOf, isStored, readAssets, removeAsset, removeLeftovers, writeAsset} from './assets'
import {downloadAsset} from './downloadAsset'
import {emit} from './events'
import {storage} from './storage'
import {isFull, type Stop} from './transfer'

const BLOCKED = 3 // the engine's status while it waits for free space

type Room = ReturnType<typeof storage.room>
type Job = {
  asset: Asset
  stop: Stop
  afterStop(): void
  run?: Promise<void>
}

const checking = new Map<string, Asset>() // until we know whether they are already on the device
const jobs = new Map<string, Job>() // in the order of the requests
const percents = new Map<string, number>() // progress of all stored, running and queued assets
const discarding = new Map<string, Promise<void>>()
let connections = 1
let isPaused = false
let isBlocked = false
let isLeaving = false

const createJob = (asset: Asset): Job => ({asset, stop: {isRequested: false, now: () => undefined}, afterStop: () => undefined})

export const isPending = (id: string) => checking.has(id) || jobs.has(id)

export async function enqueue(request: Pick<Asset, 'id' | 'url' | 'bitrate' | 'isAutomatic'>) {
  const {id} = request
  if (isPending(id)) return // the user pressed twice
  const asset = {...request, isComplete: false, size: 0, askedAt: serverNow()}
  checking.set(id, asset)
  const isOnDevice = await isStored(id).catch(() => false)
  if (checking.get(id) !== asset) return // cancelled
  checking.delete(id)
  if (isOnDevice) return emit('downloadEngineDidFinishDownloadingAsset', {assetID: id})
  add(asset)
  await writeAsset(asset).catch(() => undefined) // on a full disk the download itself reports the error
}

function add(asset: Asset) {
  jobs.set(asset.id, createJob(asset))
  isBlocked = false
  show(asset.id, 0)
  startNext()
}

/** Resumes the downloads that were queued or running when the application closed. */
export async function restore(): Promise<void> {
  await removeLeftovers()
  for (const asset of await readAssets()) {
    if (asset.isComplete) show(asset.id, 100)
    else if (!isPending(asset.id)) add(asset)
  }
}

export function setConnections(count: number) {
  connections = Math.max(1, count)
  startNext()
}

/**
 * iOS continues downloads in the background, but only those that have started before. So the user's own start when they leave the application.
 * Automatic ones don't: they may be allowed on Wi-Fi only, and nothing can stop them in the background.
 */
export function setLeaving(on: boolean) {
  isLeaving = on && files.resumesDownloads
  startNext()
}

/** While paused, running downloads continue, but no new ones start. */
export function setPaused(on: boolean) {
  isPaused = on
  if (!on) isBlocked = false
  startNext()
}

export function cancel(id: string) {
  if (checking.delete(id)) return emit('downloadAssetCancelled', {assetID: id})
  const job = jobs.get(id)
  if (!job) return
  jobs.delete(id)
  stop(job, () => undefined)
  emit('downloadAssetCancelled', {assetID: id})
  void discard(id, job.run)
  startNext()
}

export function cancelAll() {
  isBlocked = false
  for (const id of [...checking.keys(), ...jobs.keys()]) cancel(id)
}

/** Removes an asset. A new download of the same asset waits until this is done. */
export function discard(id: string, run?: Promise<void>): Promise<void> {
  show(id, null)
  const discarded = (async () => {
    await removeAsset(id)
    await run
    await files.remove(folderOf(id))
  })().catch(() => undefined) // the next start removes what is left
  discarding.set(id, discarded)
  return discarded
}

function stop(job: Job, afterStop: () => void) {
  job.afterStop = afterStop
  job.stop.isRequested = true
  job.stop.now()
}

function show(id: string, percent: number | null) {
  if (percent === null) percents.delete(id)
  else percents.set(id, percent)
  storage.show([...percents].map(asset => `${asset.join(' ')} %`).join(', '))
}

function startNext() {
  if (isPaused || isBlocked) return
  const waiting = [...jobs.values()].filter(job => !job.run)
  const free = connections - (jobs.size - waiting.length)
  const next = waiting.filter(({asset}, index) => index < free || (isLeaving && !asset.isAutomatic))
  for (const job of next) job.run = storage.withLock(job.asset.id, () => download(job)).then(startNext, startNext)
}

async function download(job: Job): Promise<void> {
  const {asset, stop} = job
  const assetID = asset.id
  try {
    await discarding.get(assetID)
    if (stop.isRequested) return job.afterStop()
    if (!hasRoom(storage.room())) return block(job)
    emit('downloadEngineDidStartDownloadingAsset', {assetID})
    const size = await downloadAsset(asset, stop, share => report(job, Math.floor(share * 100)))
    if (!stop.isRequested) await writeAsset({...asset, isComplete: true, size})
    if (stop.isRequested) return job.afterStop()
    jobs.delete(assetID)
    show(assetID, 100)
    emit('downloadEngineDidFinishDownloadingAsset', {assetID})
  } catch (error) {
    if (stop.isRequested) job.afterStop()
    else if (isFull(error)) block(job, {isDiskOK: false, isMemoryOK: true})
    else await fail(job)
  }
}

const hasRoom = ({isDiskOK, isMemoryOK}: Room) => isDiskOK && isMemoryOK

function report(job: Job, percent: number) {
  const assetID = job.asset.id
  if (percent === percents.get(assetID) || job.stop.isRequested) return
  show(assetID, percent)
  const room = storage.room()
  if (!hasRoom(room)) return stop(job, () => block(job))
  emit('downloadEngineProgressUpdatedForAsset', {assetID, percentComplete: percent, ...room})
}

/** Pauses a download until there is free space. It keeps its position in the queue and its partial file. */
function block({asset}: Job, room: Room = storage.room()) {
  isBlocked = true
  jobs.set(asset.id, createJob(asset))
  emit('downloadEngineStatusChange', {assetID: asset.id, DownloadEngineStatus: BLOCKED, ...room})
}

/** Keeps the partial file until the next start, so that the user can retry. */
async function fail({asset}: Job) {
  jobs.delete(asset.id)
  show(asset.id, null)
  emit('downloadEngineDidEncounterErrorForAsset', {assetID: asset.id})
  await removeAsset(asset.id)
}

export function failRunning() {
  for (const job of jobs.values()) if (job.run) stop(job, () => void fail(job))
}

import {debug, error, errorText, trace, warn} from '#/core/logger/logger'
import {keyOf, LISTENING_HISTORY_KEY, type StoredKey} from '#/core/storage/keys'
import {getAsyncStorageItem, removeAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {queryListeningHistorySince, saveListeningHistory} from '#/data/api/listeningHistory'
import {getHistoryID, isNewer, isReplaced, timeOf, type WaitingPlace} from '#/data/content/progress'
import type {ListeningHistory} from '#/data/content/records'
import {getUserIdSilently} from '#/data/session/currentUser'
import {moduleState} from '#/data/session/signOutHooks'
import {runExclusive} from '#/platform/async/runExclusive'
import {serverNow} from '#/platform/clock/clock'
import {timer} from '#/platform/timer/timer'

// All progress goes through a stored queue until the server has confirmed it, so that neither a network failure nor closing the app
// loses it. Each user has their own queue.

type Queue = Readonly<Record<string, WaitingPlace>>

const queueKey = (userID?: string) => keyOf(LISTENING_HISTORY_KEY, userID ?? '')

// ---- The stored queue

/** Drops invalid entries: a single one would keep all others from being saved. */
async function readStored(key: StoredKey): Promise<Queue> {
  const entries = Object.entries((await getAsyncStorageItem<Queue>(key)) ?? {})
  return Object.fromEntries(entries.filter(([, entry]) => entry?.percentageCompleted != null))
}

const readQueue = (key: StoredKey) => runExclusive(key, () => readStored(key))

const changeQueue = (key: StoredKey, change: (queue: Queue) => Queue): Promise<void> =>
  runExclusive(key, async () => {
    const queue = change(await readStored(key))
    await (Object.keys(queue).length > 0 ? setAsyncStorageItem(key, queue) : removeAsyncStorageItem(key))
  })

const MAX_FORMER = 3
/** Keeps what was sent before: the server may store it with a later date than the new entry's, and it must not be taken for another device's progress. */
function replaceEntry(replaced: WaitingPlace | undefined, progress: WaitingPlace): WaitingPlace {
  if (!replaced?.sentAt) return {...progress, former: replaced?.former ?? progress.former}
  const {percentageCompleted, sentAt, former = []} = replaced
  return {...progress, former: [...former, {percentageCompleted, sentAt}].slice(-MAX_FORMER)}
}

const isSame = (one: WaitingPlace, other?: WaitingPlace) => one.percentageCompleted === other?.percentageCompleted && one.updatedAt === other.updatedAt

/** Entries removed from the queues since the app started. A response that was already on its way may not include them yet. */
const removedEntries = moduleState('user', () => new Map<StoredKey, Queue>())

/** Keeps entries that were queued while the request was pending. */
const removeSettled = (key: StoredKey, settled: Queue): Promise<void> =>
  changeQueue(key, queue => {
    const isSettled = ([episodeID, entry]: [string, WaitingPlace]) => isSame(entry, settled[episodeID])
    const entries = Object.entries(queue)
    // The queue's own entries include what was sent before them.
    const removed = {...settled, ...Object.fromEntries(entries.filter(isSettled))}
    removedEntries.value.set(key, {...removedEntries.value.get(key), ...removed})
    return Object.fromEntries(entries.filter(entry => !isSettled(entry)))
  })

/** The user's progress in an episode that the server, or a response from it, may not include yet. */
export async function getLocalListeningHistory(episodeID: string): Promise<WaitingPlace | null> {
  const key = queueKey(getUserIdSilently())
  const queue = await readQueue(key)
  return queue[episodeID] ?? removedEntries.value.get(key)?.[episodeID] ?? null
}

/** The user's queued progress on this device, by episode ID. */
export const getWaitingHistory = (): Promise<Queue> => readQueue(queueKey(getUserIdSilently()))

// ---- Sending

/** The latest progress of each episode that is waiting to be sent on its own. */
const pendingSaves = new Map<string, WaitingPlace>()

/**
 * Queues the progress and, with `sendNow`, sends it after earlier requests for the same episode. Otherwise it is sent later, if no other device has
 * newer progress by then. Never rejects.
 */
export async function saveProgress(episodeID: string, progress: WaitingPlace, {sendNow}: {sendNow: boolean}): Promise<void> {
  const userID = getUserIdSilently()
  const key = queueKey(userID)
  const id = getHistoryID(userID, episodeID)
  const entry = sendNow ? {...progress, sentAt: serverNow()} : progress
  // Without the last confirmed entry, the server's copy of it could be taken for another device's progress.
  const settled = removedEntries.value.get(key)?.[episodeID]
  const queued = changeQueue(key, queue => ({...queue, [episodeID]: replaceEntry(queue[episodeID] ?? settled, entry)}))
  if (!sendNow) return queued.then(scheduleRetry)

  pendingSaves.set(id, progress)
  await runExclusive(id, async () => {
    await queued
    if (pendingSaves.get(id) !== progress) return // a newer save follows
    pendingSaves.delete(id)
    if (getUserIdSilently() !== userID) return // stays queued until its user signs in again
    try {
      const {percentageCompleted, seriesID, historyEpisodeID} = progress
      await saveListeningHistory({episodeID, percentageCompleted, seriesID: seriesID ?? undefined, historyEpisodeID})
      await removeSettled(key, {[episodeID]: entry})
    } catch (failure) {
      error('storeBookmark -> saveListeningHistory failed, saving offline', {error: errorText(failure)})
      scheduleRetry()
    }
  })
}

/** Sends the queue in one request, except for episodes with newer progress from another device. Never rejects; resolves to false to request a retry. */
export async function syncListeningHistory(): Promise<boolean> {
  const userID = getUserIdSilently()
  if (!userID) {
    debug('Sync listening history skipped - no userID')
    return true
  }
  trace('Sync listening history start')
  const key = queueKey(userID)
  try {
    const episodeIDs = Object.keys(await readQueue(key))
    await runExclusive(
      episodeIDs.map(episodeID => getHistoryID(userID, episodeID)),
      () => sendQueue(userID, key, episodeIDs),
    )
    trace('Sync listening history success')
    return true
  } catch (failure) {
    warn('Sync listening history error', {error: errorText(failure)})
    return false
  }
}

type Waiting = {episodeID: string; entry: WaitingPlace}

/** Returns all progress on the server that may be newer than these entries. */
async function queryNewerHistory(waiting: Waiting[]): Promise<ListeningHistory[]> {
  // An episode that was new to this device has no date. Asking for all progress of the user could take too long on a bad network.
  const [dated, undated] = [true, false].map(hasDate => waiting.filter(({entry}) => Boolean(entry.updatedAt) === hasDate)) as [Waiting[], Waiting[]]
  const getEarliest = () => Math.min(...dated.map(({entry}) => timeOf(entry)))
  const since = getEarliest()
  const onServer = await queryListeningHistorySince(
    dated.length > 0 ? new Date(since).toISOString() : null,
    undated.map(({episodeID}) => episodeID),
  )
  // The response may have shown that the phone's clock was ahead: the entries are then older than they seemed.
  return getEarliest() < since ? queryNewerHistory(waiting) : onServer
}

async function sendQueue(userID: string, key: StoredKey, episodeIDs: string[]): Promise<void> {
  const queue = await readQueue(key)
  const waiting = episodeIDs.flatMap(episodeID => {
    const entry = queue[episodeID]
    return entry && !pendingSaves.has(getHistoryID(userID, episodeID)) ? [{episodeID, entry}] : []
  })
  if (waiting.length === 0 || getUserIdSilently() !== userID) return
  trace(`Sync listening history queue ${JSON.stringify(queue)}`)

  const onServer = await queryNewerHistory(waiting)
  if (getUserIdSilently() !== userID) return
  // Either another device has newer progress, or this entry has arrived and only the response was lost.
  const isSettled = ({episodeID, entry}: Waiting) => onServer.some(other => other.episodeID === episodeID && isNewer(other, entry) && !isReplaced(other, entry))
  const sent = waiting.filter(item => !isSettled(item))
  if (sent.length > 0) {
    const sentAt = serverNow()
    await changeQueue(key, latest => {
      const dated = sent.flatMap(({episodeID, entry}) => {
        const now = latest[episodeID]
        if (!now) return []
        return [[episodeID, isSame(now, entry) ? {...now, sentAt} : replaceEntry({...entry, sentAt}, now)]]
      })
      return {...latest, ...Object.fromEntries(dated)}
    })
    await saveListeningHistory({
      episodes: sent.map(({episodeID, entry: {percentageCompleted, seriesID, historyEpisodeID}}) => ({
        id: getHistoryID(userID, episodeID),
        episodeID,
        historyEpisodeID,
        seriesID: seriesID ?? undefined,
        percentageCompleted,
      })),
    })
  }
  await removeSettled(key, Object.fromEntries(waiting.map(({episodeID, entry}) => [episodeID, entry])))
}

// ---- Retrying

const RETRY_MS = {first: 10_000, last: 300_000}
let scheduleRetry = () => {}

/** Sends the queue now, and retries failed and later saves with exponential backoff. Returns a cleanup function for `useEffect`. */
export function keepSendingHistory(): () => void {
  let delay = RETRY_MS.first
  let pending: number | undefined
  const send = async () => {
    pending = undefined
    if (await syncListeningHistory()) delay = RETRY_MS.first
    else schedule()
  }
  function schedule() {
    if (pending !== undefined || scheduleRetry !== schedule) return
    pending = timer.setTimeout(() => void send(), delay)
    delay = Math.min(2 * delay, RETRY_MS.last)
  }
  scheduleRetry = schedule
  void send()
  return () => {
    if (scheduleRetry === schedule) scheduleRetry = () => {}
    timer.clearTimeout(pending)
  }
}

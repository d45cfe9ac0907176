import {debug, error, errorText, trace, warn} from '#/core/logger/logger'
import {keyOf, LISTENING_HISTORY_KEY, type StoredKey} from '#/core/storage/keys'
import {getAsyncStorageItem, removeAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {queryListeningHistorySince, saveListeningHistory} from '#/data/api/listeningHistory'
import {getHistoryID, isNewer, isReplaced, timeOf, type WaitingPlace} from '#/data/content/progress'
import {getUserIdSilently} from '#/data/session/currentUser'
import {moduleState} from '#/data/session/signOutHooks'
import {runExclusive} from '#/platform/async/runExclusive'
import {serverNow} from '#/platform/clock/clock'
import {timer} from '#/platform/timer/timer'

// Every figure waits in a stored queue until the server has taken it, so that neither a dead network nor the end of the
// application loses it. Each listener has a queue of their own.

type Queue = Readonly<Record<string, WaitingPlace>>

const queueKey = (userID?: string) => keyOf(LISTENING_HISTORY_KEY, userID ?? '')

// ---- The stored queue

/** One entry that makes no sense would keep all others from being saved. */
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

const FORMER_FIGURES = 3
function inPlaceOf(replaced: WaitingPlace | undefined, progress: WaitingPlace): WaitingPlace {
  if (!replaced?.sentAt) return {...progress, former: replaced?.former}
  const {percentageCompleted, sentAt, former = []} = replaced
  return {...progress, former: [...former, {percentageCompleted, sentAt}].slice(-FORMER_FIGURES)}
}

const isSame = (one: WaitingPlace, other?: WaitingPlace) => one.percentageCompleted === other?.percentageCompleted && one.updatedAt === other.updatedAt

/** What left the queues in this run. An answer that was on its way by then may still lack it. */
const settledSoFar = moduleState('user', () => new Map<StoredKey, Queue>())

/** What was queued anew while the request was under way stays. */
function removeSettled(key: StoredKey, settled: Queue): Promise<void> {
  settledSoFar.value.set(key, {...settledSoFar.value.get(key), ...settled})
  return changeQueue(key, queue => Object.fromEntries(Object.entries(queue).filter(([episodeID, entry]) => !isSame(entry, settled[episodeID]))))
}

/** The current listener's progress on an episode that the server, or an answer of it, may not have yet. */
export async function getLocalListeningHistory(episodeID: string): Promise<WaitingPlace | null> {
  const key = queueKey(getUserIdSilently())
  const queue = await readQueue(key)
  return queue[episodeID] ?? settledSoFar.value.get(key)?.[episodeID] ?? null
}

/** What the current listener has heard on this device and the server may not know, by episode. */
export const getWaitingHistory = (): Promise<Queue> => readQueue(queueKey(getUserIdSilently()))

// ---- Sending

/** The latest figure of each episode that is about to be sent by itself. */
const aboutToBeSent = new Map<string, WaitingPlace>()

/** Queues a figure and, unless that has to wait, sends it after the episode's earlier ones. Never rejects. */
export async function saveProgress(episodeID: string, progress: WaitingPlace, {sendNow}: {sendNow: boolean}): Promise<void> {
  const userID = getUserIdSilently()
  const key = queueKey(userID)
  const id = getHistoryID(userID, episodeID)
  const entry = sendNow ? {...progress, sentAt: serverNow()} : progress
  // The server dates the figure before by its arrival, which may lie after this one was heard.
  const settled = settledSoFar.value.get(key)?.[episodeID]
  const queued = changeQueue(key, queue => ({...queue, [episodeID]: inPlaceOf(queue[episodeID] ?? settled, entry)}))
  if (!sendNow) return queued

  aboutToBeSent.set(id, progress)
  await runExclusive(id, async () => {
    await queued
    if (aboutToBeSent.get(id) !== progress) return // a newer figure follows
    aboutToBeSent.delete(id)
    if (getUserIdSilently() !== userID) return // it waits until its listener is back
    try {
      const {percentageCompleted, seriesID, historyEpisodeID} = progress
      await saveListeningHistory({episodeID, percentageCompleted, seriesID: seriesID ?? undefined, historyEpisodeID})
      await removeSettled(key, {[episodeID]: entry})
    } catch (failure) {
      error('storeBookmark -> saveListeningHistory failed, saving offline', {error: errorText(failure)})
      tryAgain()
    }
  })
}

/** Sends what has been waiting, in one request, unless it was heard on elsewhere since. Never rejects; tells whether nothing is left to try again. */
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

async function sendQueue(userID: string, key: StoredKey, episodeIDs: string[]): Promise<void> {
  const queue = await readQueue(key)
  const waiting = episodeIDs.flatMap(episodeID => {
    const entry = queue[episodeID]
    return entry && !aboutToBeSent.has(getHistoryID(userID, episodeID)) ? [{episodeID, entry}] : []
  })
  if (waiting.length === 0 || getUserIdSilently() !== userID) return
  trace(`Sync listening history queue ${JSON.stringify(queue)}`)

  const earliest = Math.min(...waiting.map(({entry}) => timeOf(entry)))
  const onServer = await queryListeningHistorySince(earliest > 0 ? new Date(earliest).toISOString() : undefined)
  if (getUserIdSilently() !== userID) return
  // Either it was heard on elsewhere, or the figure is there already and only the answer was lost.
  const isSettled = ({episodeID, entry}: (typeof waiting)[number]) =>
    onServer.some(other => other.episodeID === episodeID && isNewer(other, entry) && !isReplaced(other, entry))
  const sent = waiting.filter(item => !isSettled(item))
  if (sent.length > 0) {
    const sentAt = serverNow()
    await changeQueue(key, latest => {
      const noted = sent.flatMap(({episodeID, entry}) => {
        const now = latest[episodeID]
        if (!now) return []
        return [[episodeID, isSame(now, entry) ? {...now, sentAt} : inPlaceOf({...entry, sentAt}, now)]]
      })
      return {...latest, ...Object.fromEntries(noted)}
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

// ---- Trying again

const RETRY_MS = {first: 10_000, last: 300_000}
let tryAgain = () => {}

/** Sends what waits now, and after a growing pause whatever the server refused or will refuse. Gives the function that ends this. */
export function keepSendingHistory(): () => void {
  let pause = RETRY_MS.first
  let pending: number | undefined
  const send = async () => {
    pending = undefined
    if (await syncListeningHistory()) pause = RETRY_MS.first
    else schedule()
  }
  function schedule() {
    if (pending !== undefined || tryAgain !== schedule) return
    pending = timer.setTimeout(() => void send(), pause)
    pause = Math.min(2 * pause, RETRY_MS.last)
  }
  tryAgain = schedule
  void send()
  return () => {
    if (tryAgain === schedule) tryAgain = () => {}
    timer.clearTimeout(pending)
  }
}

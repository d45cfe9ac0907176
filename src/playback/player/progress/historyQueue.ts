import {debug, error, errorText, trace, warn} from '#/core/logger/logger'
import {inTurn} from '#/core/order/inTurn'
import {keyOf, LISTENING_HISTORY_KEY, type StoredKey} from '#/core/storage/keys'
import {getAsyncStorageItem, removeAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {saveListeningHistory} from '#/data/api/listeningHistory'
import {getUserIdSilently} from '#/data/session/currentUser'

// Every figure waits in a stored queue until the server has taken it, so that neither a dead network nor the end of the
// application loses it. Each listener has a queue of their own.

export type QueuedProgress = {percentageCompleted: number; seriesID?: string | null; historyEpisodeID: string | null}
type Queue = Readonly<Record<string, QueuedProgress>>

const queueKey = (userID?: string) => keyOf(LISTENING_HISTORY_KEY, userID ?? '')
const entryID = (userID: string | undefined, episodeID: string) => `${userID}-${episodeID}`

// ---- The stored queue

const readQueue = (key: StoredKey) => inTurn(key, () => getAsyncStorageItem<Queue>(key, {}))

const changeQueue = (key: StoredKey, change: (queue: Queue) => Queue): Promise<void> =>
  inTurn(key, async () => {
    const queue = change(await getAsyncStorageItem<Queue>(key, {}))
    await (Object.keys(queue).length > 0 ? setAsyncStorageItem(key, queue) : removeAsyncStorageItem(key))
  })

const isSame = (one: QueuedProgress | undefined, other: QueuedProgress) => JSON.stringify(one) === JSON.stringify(other)

/** What was queued anew while the request was under way stays. */
const removeSent = (key: StoredKey, sent: Queue): Promise<void> =>
  changeQueue(key, queue => Object.fromEntries(Object.entries(queue).filter(([episodeID, entry]) => !sent[episodeID] || !isSame(entry, sent[episodeID]))))

/** The current listener's progress on an episode that the server does not have yet. */
export async function getLocalListeningHistory(episodeID: string): Promise<QueuedProgress | null> {
  const queue = await readQueue(queueKey(getUserIdSilently()))
  return queue[episodeID] ?? null
}

// ---- Sending

/** The latest figure of each episode that is about to be sent by itself. */
const aboutToBeSent = new Map<string, QueuedProgress>()

/** Queues a figure and, unless that has to wait, sends it after the episode's earlier ones. Never rejects. */
export async function saveProgress(episodeID: string, progress: QueuedProgress, {sendNow}: {sendNow: boolean}): Promise<void> {
  const userID = getUserIdSilently()
  const key = queueKey(userID)
  const id = entryID(userID, episodeID)
  const queued = changeQueue(key, queue => ({...queue, [episodeID]: progress}))
  if (!sendNow) return queued

  aboutToBeSent.set(id, progress)
  await inTurn(id, async () => {
    await queued
    if (aboutToBeSent.get(id) !== progress) return // a newer figure follows
    aboutToBeSent.delete(id)
    if (getUserIdSilently() !== userID) return // it waits until its listener is back
    try {
      await saveListeningHistory({episodeID, ...progress, seriesID: progress.seriesID ?? undefined})
      await removeSent(key, {[episodeID]: progress})
    } catch (failure) {
      error('storeBookmark -> saveListeningHistory failed, saving offline', {error: errorText(failure)})
    }
  })
}

/** Sends what has been waiting, in one request. Never rejects; `skip` says that the server cannot be reached. */
export async function syncListeningHistory(skip = false): Promise<void> {
  const userID = getUserIdSilently()
  if (!userID) return debug('Sync listening history skipped - no userID')
  trace(`Sync listening history start: ${userID}`)
  if (skip) return trace('Skipping sync listening history, internet not reachable')

  const key = queueKey(userID)
  try {
    const episodeIDs = Object.keys(await readQueue(key))
    await inTurn(
      episodeIDs.map(episodeID => entryID(userID, episodeID)),
      () => sendQueue(userID, key, episodeIDs),
    )
    trace('Sync listening history success')
  } catch (failure) {
    warn('Sync listening history error', {error: errorText(failure)})
  }
}

async function sendQueue(userID: string, key: StoredKey, episodeIDs: string[]): Promise<void> {
  const queue = await readQueue(key)
  const waiting = episodeIDs.filter(episodeID => queue[episodeID] && !aboutToBeSent.has(entryID(userID, episodeID)))
  if (waiting.length === 0 || getUserIdSilently() !== userID) return
  const sent: Queue = Object.fromEntries(waiting.map(episodeID => [episodeID, queue[episodeID] as QueuedProgress]))
  trace(`Sync listening history queue ${JSON.stringify(sent)}`)
  await saveListeningHistory({
    episodes: Object.entries(sent).map(([episodeID, {seriesID, ...progress}]) => ({
      ...progress,
      seriesID: seriesID ?? undefined,
      episodeID,
      id: entryID(userID, episodeID),
    })),
  })
  await removeSent(key, sent)
}

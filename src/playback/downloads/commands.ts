import {debug, error, errorText, trace, warn} from '#/core/logger/logger'
import type {DownloadMetadataRecord} from '#/data/content/records'
import {getUserId, watchSignOut} from '#/data/session/currentUser'
import {moduleState, onSignOut} from '#/data/session/signOutHooks'
import type {AsyncAction, RootState} from '#/data/store/rootReducer'
import {isDownloaded, isOnline, isPlus, isVideoEnabled} from '#/data/store/selectors'
import {
  areDownloadsRead,
  DOWNLOADS_SET_DOWNLOADED_EPISODES,
  DOWNLOADS_SET_ENGINE_PAUSED,
  DOWNLOADS_STOP,
  resetState,
  setDownloadInProgress,
} from '#/data/store/slices/downloads'
import {runExclusive} from '#/platform/async/runExclusive'
import {latestOnly} from '#/platform/async/staleResponses'
import {hasPassed} from '#/platform/clock/clock'
import {timer} from '#/platform/timer/timer'
import * as engine from './engine'
import * as fileStore from './fileStore'
import {dropPendingReleases, isPendingRelease} from './pendingReleases'
import * as startDownload from './startDownload'
import {THROTTLE_INTERVAL, THROTTLE_SAFETY_INTERVAL, throttleStep} from './throttle'

// Everybody's way to start, cancel, delete and list downloads. None of these rejects.

// Milliseconds
export const ONE_MINUTE = 60_000
export const ONE_HOUR = 3_600_000
export const TIME_TO_DELAY_TRACK_LOAD_IF_DOWNLOADING = 3000
export const TIME_TO_RESUME_DOWNLOADS_AFTER_TRACK_LOADED = 7000
const SHORT_ABSENCE = 10_000

const log = (message: string) => debug(`DownloadsActions: ${message}`)

// ---- Starting

/** The listener is the one who is signed in, unless another one is given. */
type Options = Partial<Pick<startDownload.DownloadRequest, 'isBrimolaPlus' | 'user' | 'isAutomatic' | 'isReplacement'>>

export const requestOf = (state: RootState, episodeId: string, options: Options = {}): startDownload.DownloadRequest => {
  const {carplay, settings, config} = state
  return {
    isBrimolaPlus: isPlus(state),
    user: getUserId(),
    ...options,
    episodeId,
    options: {seriesSmallImageSize: carplay.imageSize},
    audioOnlyDownload: settings.settings.audioOnlyDownload || !isVideoEnabled(state),
    alternativeHlsDownloadDomains: config.video.alternativeHlsDownloadDomains,
    preferredDownloadBitrate: config.video.preferredDownloadBitrate,
  }
}

/** Ends as soon as a listener begins to leave: what has not reached the engine by then never does. */
const stays = latestOnly()

/** Tells whether the engine was asked. */
const start =
  (episodeId: string, options: Options): AsyncAction<Promise<boolean>> =>
  async (dispatch, getState) => {
    const request = requestOf(getState(), episodeId, options)
    const assetId = engine.getFullAssetID(episodeId, request.isBrimolaPlus)
    const isListenerHere = stays.watch()
    // Once a listener has pressed the button of a new episode, they alone decide about it.
    const isOurs = () => isListenerHere() && (!options.isAutomatic || isPendingRelease(getState(), episodeId))
    const isStillWanted = () => {
      const {downloadsInProgress, stopAllDownloads} = getState().downloads
      return isOurs() && !downloadsInProgress[assetId]?.hasCancelledDownload && !(options.isAutomatic && stopAllDownloads)
    }
    if (!isOurs()) return false
    const isStarted = await startDownload.downloadEpisode({...request, isStillWanted})
    // No event of the engine will ever end a download that it was not asked for.
    if (!isStarted && isOurs()) dispatch(resetState(assetId))
    // The media may have arrived before the artwork, which is there now.
    void dispatch(getDownloadedEpisodes())
    return isStarted
  }

/** A batch names all that is still to come, and so takes the place of the one before it. */
const batches = latestOnly()

/** One episode starts at once, several one after the other. */
export const downloadEpisodes =
  ({episodeIds = [], ...options}: Options & {episodeIds?: readonly string[]}): AsyncAction =>
  async dispatch => {
    const [episodeId] = episodeIds
    if (episodeId === undefined) return log('downloadEpisodes::no episode ids passed in')
    if (options.isAutomatic) batches.end()
    if (episodeIds.length > 1) return dispatch(throttleEpisodes(episodeIds, options))
    log(`downloadEpisodes::single episode download by id ${episodeId}`)
    await dispatch(start(episodeId, options))
  }

export const downloadEpisode = ({episodeId, ...options}: Options & {episodeId: string}) => downloadEpisodes({...options, episodeIds: [episodeId]})

const replaced = moduleState('user', () => new Set<string>())

/**
 * For the player, when the file on the device does not play: fetches the episode again while its stream is heard. Until the server has
 * answered, and without a network that may be used unasked, the file stays. A second file that does not play either is the last one.
 */
export const replaceDownload =
  ({episodeId}: {episodeId: string}): AsyncAction =>
  async (dispatch, getState) => {
    const state = getState()
    const mayLoadUnasked = isOnline(state) && (state.netInfo.networkType === 'wifi' || !state.settings.settings.downloadsAllowWiFiOnly)
    if (!isDownloaded(state, episodeId) || !mayLoadUnasked || replaced.value.has(episodeId)) return
    replaced.value.add(episodeId)
    warn('replaceDownload: the file does not play', {episodeId})
    if (!(await dispatch(start(episodeId, {isReplacement: true})))) replaced.value.delete(episodeId)
  }

const throttleEpisodes =
  (episodeIds: readonly string[], options: Options): AsyncAction<void> =>
  (dispatch, getState) => {
    log(`Throttling downloads, length: ${episodeIds.length}`)
    let waiting = episodeIds
    const isNewest = batches.begin()
    const finalizeDownloads = () => {
      timer.clearInterval(interval)
      void dispatch(getDownloadedEpisodes())
    }
    const interval = timer.setInterval(() => {
      if (!isNewest()) return timer.clearInterval(interval)
      const {stopAllDownloads} = getState().downloads
      const step = throttleStep(waiting, stopAllDownloads)
      if (step.start) void dispatch(start(step.start, options))
      else log(`downloadEpisodeThrottled:: cancelled - stopAllDownloads:${stopAllDownloads}, episodeId: ${waiting[0]}`)
      waiting = step.waiting
      if (!step.isOver) return
      log(`Finalizing downloads - result: ${Boolean(step.start)}, downloadLength: ${waiting.length}`)
      finalizeDownloads()
    }, THROTTLE_INTERVAL)
    timer.setTimeout(finalizeDownloads, THROTTLE_SAFETY_INTERVAL * episodeIds.length)
  }

// ---- The list

let deletions = 0

const idOf = ({episodeData}: RootState['downloads']['downloadedEpisodes'][number]) => episodeData.episode.id

/** Reads the list again. On the way back to the application a short absence changes nothing. */
export const getDownloadedEpisodes =
  (isAppStateChange = false): AsyncAction =>
  async (dispatch, getState) => {
    const {appStateBackgroundTime} = getState().screen
    if (isAppStateChange && appStateBackgroundTime && !hasPassed(SHORT_ABSENCE, appStateBackgroundTime)) return
    // A slow reading that began earlier would lack what has arrived since.
    await runExclusive('getDownloadedEpisodes', () => dispatch(readList()))
  }

const readList = (): AsyncAction => async (dispatch, getState) => {
  const hasLeft = watchSignOut()
  let deletionsBefore: number
  let read: Awaited<ReturnType<typeof fileStore.readDownloadedEpisodes>>
  do {
    deletionsBefore = deletions
    read = await fileStore.readDownloadedEpisodes()
  } while (deletionsBefore !== deletions) // it may still hold what has just been deleted
  if (hasLeft()) return
  const hidden = new Set(
    getState()
      .downloads.downloadedEpisodes.filter(({isSoftDelete}) => isSoftDelete)
      .map(idOf),
  )
  const downloadedEpisodes = read.map(item => (hidden.has(idOf(item)) ? {...item, isSoftDelete: true} : item))
  dispatch({type: DOWNLOADS_SET_DOWNLOADED_EPISODES, payload: {downloadedEpisodes}})
}

/** Whoever deletes an episode does not want it to come back by itself. */
export const deleteEpisode =
  ({episodeId}: {episodeId: string}): AsyncAction =>
  async (dispatch, getState) => {
    if (!episodeId) log('deleteEpisode::no episodeId passed in')
    dispatch(dropPendingReleases(id => id === episodeId))
    if (!getState().downloads.downloadedEpisodes.some(item => idOf(item) === episodeId)) return
    log(`deleteEpisode::deleting.. ${episodeId}`)
    await fileStore.deleteEpisode({episodeId})
    deletions++
    const downloadedEpisodes = getState().downloads.downloadedEpisodes.filter(item => idOf(item) !== episodeId)
    dispatch({type: DOWNLOADS_SET_DOWNLOADED_EPISODES, payload: {downloadedEpisodes}})
  }

/** For a list that shows only a part of the downloads. */
export const deleteEpisodes =
  (episodeIds: readonly string[]): AsyncAction =>
  async dispatch =>
    void (await Promise.all(episodeIds.map(episodeId => dispatch(deleteEpisode({episodeId})))))

/** The first look at the list after a start. */
export const openDownloads = (): AsyncAction => async dispatch => {
  await runExclusive('openDownloads', async () => {
    await fileStore.finishDeletion()
    await dispatch(getDownloadedEpisodes())
  })
  await dispatch(showPendingDownloads())
}

/** The engine goes on with what was waiting when the application ended, and tells of each only once it moves. */
const showPendingDownloads = (): AsyncAction => async dispatch => {
  const show = async ({episode, isBrimolaPlus}: DownloadMetadataRecord) => {
    const isPending = await engine.isAssetDownloadingOrPending(episode.id, isBrimolaPlus)
    if (isPending) dispatch(setDownloadInProgress(engine.getFullAssetID(episode.id, isBrimolaPlus), true))
  }
  await Promise.all((await fileStore.readRecords()).map(show))
}

/** For whoever asks what is on the device: until the first look nobody knows. */
export const awaitDownloads = (): AsyncAction => async (dispatch, getState) => {
  if (areDownloadsRead(getState())) return
  await runExclusive('openDownloads', async () => {
    if (!areDownloadsRead(getState())) await dispatch(getDownloadedEpisodes())
  })
}

export const deleteAllDownloads = (): AsyncAction => async dispatch => {
  dispatch(dropPendingReleases(() => true))
  await fileStore.deleteAllDownloads()
  deletions++
  await dispatch(getDownloadedEpisodes())
}

// ---- The engine

/** With `true` nothing that waits is downloaded any more; `false` only lets batches start again. */
export const cancelAllPendingDownloads =
  (stopAllDownloads: boolean): AsyncAction =>
  async dispatch => {
    try {
      if (stopAllDownloads) trace(`cancelAllPendingDownloads::Penthera ${await engine.cancelAllPendingDownloads()}`)
    } catch (failure) {
      error('cancelAllPendingDownloads error::', {error: errorText(failure)})
    }
    dispatch({type: DOWNLOADS_STOP, payload: {stopAllDownloads}})
  }

/** Ends the batch, and takes back what it has started of these. */
export const cancelDownloads =
  (episodeIds: readonly string[]): AsyncAction<void> =>
  dispatch => {
    dispatch({type: DOWNLOADS_STOP, payload: {stopAllDownloads: true}})
    for (const episodeId of episodeIds) for (const isBrimolaPlus of [false, true]) engine.cancelDownload(episodeId, isBrimolaPlus)
  }

export function pauseDownloads() {
  trace('Pausing Downloads')
  engine.onPause()
}

export function resumeDownloads() {
  trace('Resuming Downloads')
  engine.onResume()
}

/** Of the engine's own playback analytics. */
export const disableAutoAnalytics = (disable: boolean) => engine.disableAutoAnalytics(disable)

export const pauseEngine = (): AsyncAction<void> => dispatch => {
  pauseDownloads()
  dispatch({type: DOWNLOADS_SET_ENGINE_PAUSED, payload: {enginePaused: true}})
}

/** Does nothing unless the engine was paused. */
export const resumeEngine = (): AsyncAction<void> => (dispatch, getState) => {
  if (!getState().downloads.enginePaused) return
  resumeDownloads()
  dispatch({type: DOWNLOADS_SET_ENGINE_PAUSED, payload: {enginePaused: false}})
}

onSignOut({
  name: 'downloads',
  end(dispatch) {
    stays.end()
    return dispatch(cancelAllPendingDownloads(true))
  },
})

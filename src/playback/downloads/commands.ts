import {debug, error, errorText, trace, warn} from '#/core/logger/logger'
import type {DownloadMetadataRecord} from '#/data/content/records'
import {getUserId, watchSignOut} from '#/data/session/currentUser'
import {moduleState, onSignOut} from '#/data/session/signOutHooks'
import type {AppThunk, RootState} from '#/data/store/rootReducer'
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

// Starts, cancels, deletes and lists downloads. None of these functions rejects.

// In milliseconds
export const ONE_MINUTE = 60_000
export const ONE_HOUR = 3_600_000
export const TIME_TO_DELAY_TRACK_LOAD_IF_DOWNLOADING = 3000
export const TIME_TO_RESUME_DOWNLOADS_AFTER_TRACK_LOADED = 7000
const MIN_BACKGROUND_TIME = 10_000

const log = (message: string) => debug(`DownloadsActions: ${message}`)

// ---- Starting

/** `user` defaults to the signed-in user. */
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

/** Ended on sign-out: requests that have not reached the engine by then are dropped. */
const session = latestOnly()

/** Resolves to true if the download was handed to the engine. */
const start =
  (episodeId: string, options: Options): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const request = requestOf(getState(), episodeId, options)
    const assetId = engine.getFullAssetID(episodeId, request.isBrimolaPlus)
    const isSignedIn = session.watch()
    // An automatic download becomes the user's own once they press its button.
    const isStillOurs = () => isSignedIn() && (!options.isAutomatic || isPendingRelease(getState(), episodeId))
    const isStillWanted = () => {
      const {downloadsInProgress, stopAllDownloads} = getState().downloads
      return isStillOurs() && !downloadsInProgress[assetId]?.hasCancelledDownload && !(options.isAutomatic && stopAllDownloads)
    }
    if (!isStillOurs()) return false
    const isStarted = await startDownload.downloadEpisode({...request, isStillWanted})
    // The engine sends no events for a download that it never received, so the state is reset here.
    if (!isStarted && isStillOurs()) dispatch(resetState(assetId))
    // The media may have arrived before the artwork, so read the list again.
    void dispatch(getDownloadedEpisodes())
    return isStarted
  }

/** A new batch contains everything that is still pending, so it replaces the previous one. */
const batches = latestOnly()

/** A single episode starts at once, several start one at a time. */
export const downloadEpisodes =
  ({episodeIds = [], ...options}: Options & {episodeIds?: readonly string[]}): AppThunk<Promise<void>> =>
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
 * Called by the player when a downloaded file cannot be played: downloads the episode again while the stream plays. The old file is kept until
 * the server has responded, or if the network settings don't allow the download. Each episode is replaced only once.
 */
export const replaceDownload =
  ({episodeId}: {episodeId: string}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const state = getState()
    const mayDownload = isOnline(state) && (state.netInfo.networkType === 'wifi' || !state.settings.settings.downloadsAllowWiFiOnly)
    if (!isDownloaded(state, episodeId) || !mayDownload || replaced.value.has(episodeId)) return
    replaced.value.add(episodeId)
    warn('replaceDownload: the file does not play', {episodeId})
    if (!(await dispatch(start(episodeId, {isReplacement: true})))) replaced.value.delete(episodeId)
  }

const throttleEpisodes =
  (episodeIds: readonly string[], options: Options): AppThunk =>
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

/** Reads the list again. Skipped when the app returns to the foreground after only a few seconds. */
export const getDownloadedEpisodes =
  (isAppStateChange = false): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const {appStateBackgroundTime} = getState().screen
    if (isAppStateChange && appStateBackgroundTime && !hasPassed(MIN_BACKGROUND_TIME, appStateBackgroundTime)) return
    // A mutex, since a slower earlier read would overwrite a newer list.
    await runExclusive('getDownloadedEpisodes', () => dispatch(readList()))
  }

const readList = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const hasSignedOut = watchSignOut()
  let deletionsBefore: number
  let read: Awaited<ReturnType<typeof fileStore.readDownloadedEpisodes>>
  do {
    deletionsBefore = deletions
    read = await fileStore.readDownloadedEpisodes()
  } while (deletionsBefore !== deletions) // otherwise the result may include a deleted episode
  if (hasSignedOut()) return
  const hidden = new Set(
    getState()
      .downloads.downloadedEpisodes.filter(({isSoftDelete}) => isSoftDelete)
      .map(idOf),
  )
  const downloadedEpisodes = read.map(item => (hidden.has(idOf(item)) ? {...item, isSoftDelete: true} : item))
  dispatch({type: DOWNLOADS_SET_DOWNLOADED_EPISODES, payload: {downloadedEpisodes}})
}

/** Also removes the episode from the pending automatic downloads, so that it does not return. */
export const deleteEpisode =
  ({episodeId}: {episodeId: string}): AppThunk<Promise<void>> =>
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

/** For lists that show only some of the downloads. */
export const deleteEpisodes =
  (episodeIds: readonly string[]): AppThunk<Promise<void>> =>
  async dispatch =>
    void (await Promise.all(episodeIds.map(episodeId => dispatch(deleteEpisode({episodeId})))))

/** Reads the list for the first time after the app starts. */
export const openDownloads = (): AppThunk<Promise<void>> => async dispatch => {
  await runExclusive('openDownloads', async () => {
    await fileStore.finishDeletion()
    await dispatch(getDownloadedEpisodes())
  })
  await dispatch(showPendingDownloads())
}

/** The engine resumes downloads from the last app session, but only sends events for them once there is progress. */
const showPendingDownloads = (): AppThunk<Promise<void>> => async dispatch => {
  const show = async ({episode, isBrimolaPlus}: DownloadMetadataRecord) => {
    const isPending = await engine.isAssetDownloadingOrPending(episode.id, isBrimolaPlus)
    if (isPending) dispatch(setDownloadInProgress(engine.getFullAssetID(episode.id, isBrimolaPlus), true))
  }
  await Promise.all((await fileStore.readRecords()).map(show))
}

/** Waits until the list has been read after the app started. */
export const awaitDownloads = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  if (areDownloadsRead(getState())) return
  await runExclusive('openDownloads', async () => {
    if (!areDownloadsRead(getState())) await dispatch(getDownloadedEpisodes())
  })
}

export const deleteAllDownloads = (): AppThunk<Promise<void>> => async dispatch => {
  dispatch(dropPendingReleases(() => true))
  await fileStore.deleteAllDownloads()
  deletions++
  await dispatch(getDownloadedEpisodes())
}

// ---- The engine

/** `true` cancels everything that is pending; `false` only allows new batches. */
export const cancelAllPendingDownloads =
  (stopAllDownloads: boolean): AppThunk<Promise<void>> =>
  async dispatch => {
    try {
      if (stopAllDownloads) trace(`cancelAllPendingDownloads::Penthera ${await engine.cancelAllPendingDownloads()}`)
    } catch (failure) {
      error('cancelAllPendingDownloads error::', {error: errorText(failure)})
    }
    dispatch({type: DOWNLOADS_STOP, payload: {stopAllDownloads}})
  }

/** Stops the current batch, and cancels the given episodes. */
export const cancelDownloads =
  (episodeIds: readonly string[]): AppThunk =>
  dispatch => {
    dispatch({type: DOWNLOADS_STOP, payload: {stopAllDownloads: true}})
    for (const episodeId of episodeIds) for (const isBrimolaPlus of [false, true]) engine.cancelDownload(episodeId, isBrimolaPlus)
  }

export function pauseDownloads() {
  trace('Pausing Downloads')
  engine.onPause()
}

function resumeDownloads() {
  trace('Resuming Downloads')
  engine.onResume()
}

/** Disables the engine's own playback analytics. */
export const disableAutoAnalytics = (disable: boolean) => engine.disableAutoAnalytics(disable)

export const pauseEngine = (): AppThunk => dispatch => {
  pauseDownloads()
  dispatch({type: DOWNLOADS_SET_ENGINE_PAUSED, payload: {enginePaused: true}})
}

/** A no-op unless the engine is paused. */
export const resumeEngine = (): AppThunk => (dispatch, getState) => {
  if (!getState().downloads.enginePaused) return
  resumeDownloads()
  dispatch({type: DOWNLOADS_SET_ENGINE_PAUSED, payload: {enginePaused: false}})
}

onSignOut({
  name: 'downloads',
  end(dispatch) {
    session.end()
    return dispatch(cancelAllPendingDownloads(true))
  },
})

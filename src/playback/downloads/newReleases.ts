import {debug, errorText, warn} from '#/core/logger/logger'
import {EPISODE_TYPE_TRAILER} from '#/data/content/media'
import type {DownloadedEpisodeItem, Episode, Favorite, ModelConnection} from '#/data/content/records'
import {graphqlClient} from '#/data/graphql/client'
import {newReleaseQuery} from '#/data/graphql/documents/user'
import {watchSignOut} from '#/data/session/currentUser'
import {updateSettings} from '#/data/settings/settingsStore'
import type {AppThunk, RootState} from '#/data/store/rootReducer'
import {isOnline, isPlus} from '#/data/store/selectors'
import {runExclusive} from '#/platform/async/runExclusive'
import {serverNow} from '#/platform/clock/clock'
import {cancelAllPendingDownloads, cancelDownloads, downloadEpisodes, getDownloadedEpisodes, ONE_HOUR, ONE_MINUTE} from './commands'
import {isAssetDownloadingOrPending} from './engine'
import {addPendingReleases, dropPendingReleases, getPendingReleases} from './pendingReleases'

// Downloads new episodes of the followed shows automatically, if the user has enabled that.

export const log = (message: string) => debug(`DownloadsManager: ${message}`)

// ---- Permission

const hasUserCorrectNetworkType = (networkType: string | null, downloadsAllowWiFiOnly?: boolean | null): boolean =>
  downloadsAllowWiFiOnly != null && (!downloadsAllowWiFiOnly || networkType === 'wifi')

/** "unknown" (still loading, or offline) leaves running downloads as they are. */
type Permission = 'granted' | 'refused' | 'unknown'

export function getPermissions(state: RootState): Permission {
  const {downloadsNewEpisodes, downloadsAllowWiFiOnly} = state.settings.settings
  const {networkType} = state.netInfo
  if (!downloadsNewEpisodes) return 'refused'
  if (!isOnline(state) || !state.customer.customer.user || !networkType || networkType === 'unknown') return 'unknown'
  return hasUserCorrectNetworkType(networkType, downloadsAllowWiFiOnly) ? 'granted' : 'refused'
}

/** Cancels automatic downloads. The user's own continue. */
export const stopNewReleases = (): AppThunk => (dispatch, getState) => {
  log(getState().settings.settings.downloadsNewEpisodes ? 'Not allowed to download on Data' : 'Auto-downloads disabled')
  dispatch(cancelDownloads(getPendingReleases(getState())))
}

/** Call when the user switches the feature off: also forgets pending episodes, so that they don't return when it is switched on again. */
export const forgetNewReleases = (): AppThunk => dispatch => {
  dispatch(stopNewReleases())
  dispatch(dropPendingReleases(() => true))
}

// ---- Finding new episodes

const MAX_AGE = 35 * 24 * ONE_HOUR

type Times = {now: number; toggleDate?: number; appLastTime?: number; devBypass?: boolean}

/** Returns the date from which to query releases, or false within an hour of the last check. */
export function calculateQueryDate({now, toggleDate = 0, appLastTime = 0, devBypass = false}: Times): string | false {
  const earliest = now - MAX_AGE
  if (devBypass) return new Date(earliest).toISOString()
  const availableAfter = appLastTime + ONE_HOUR - ONE_MINUTE
  if (now < availableAfter) {
    log(`Query is within 1hr timeout window: currently: ${now}, available after ${availableAfter}`)
    return false
  }
  const start = Math.max(earliest, toggleDate, appLastTime)
  if (start === toggleDate) log(`Using toggleDate ${toggleDate}`)
  else if (start === appLastTime) log(`Using lastDateChecked ${appLastTime}`)
  return new Date(start).toISOString()
}

type Search = {status: 'active'; sort: 'ASC' | 'DESC'; type: 'free' | 'brimolaPlus'; user: string; date: string; limit: number}
type Release = {episode?: Episode | null}
type Answer = {favoritesByUser?: ModelConnection<Omit<Favorite, 'series'> & {series?: {episodeReleases?: ModelConnection<Release> | null} | null}> | null}

/** Returns null when the request failed, as opposed to an empty list. */
async function newReleaseSearch(variables: Search): Promise<Episode[] | null> {
  try {
    const {data} = await graphqlClient.query<Answer>({query: newReleaseQuery, variables, fetchPolicy: 'network-only'})
    const releases = (data.favoritesByUser?.items ?? []).flatMap(({series}) => series?.episodeReleases?.items ?? [])
    return releases.flatMap(({episode}) => episode ?? [])
  } catch (failure) {
    warn('newReleaseSearch', {error: errorText(failure)})
    return null
  }
}

/** Leaves out trailers, episodes that the user has started, and downloaded ones. */
function filterEpisodesForDownload(newReleases: readonly Episode[], downloadedEpisodes: readonly DownloadedEpisodeItem[]): string[] {
  const downloaded = new Set(downloadedEpisodes.map(({episodeData}) => episodeData.episode.id))
  const unplayed = newReleases.filter(({episodeType, listeningHistory}) => episodeType !== EPISODE_TYPE_TRAILER && listeningHistory?.items?.length === 0)
  return unplayed.flatMap(({id}) => {
    log(`filterEpisodeForDownload:: release found ${id}, downloaded: ${downloaded.has(id)}`)
    return downloaded.has(id) ? [] : id
  })
}

// ---- Downloading them

/** Checks for new episodes and starts pending downloads. Resolves to false when the request failed and the caller should retry. */
export const getNewReleases =
  (options: {devBypass?: boolean} = {}): AppThunk<Promise<boolean>> =>
  dispatch =>
    runExclusive('getNewReleases', () => dispatch(check(options)))

const check =
  ({devBypass = false}: {devBypass?: boolean}): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const hasSignedOut = watchSignOut()
    const now = serverNow()
    const {toggleDate, appLastTime} = getState().settings.settings
    const user = getState().customer.customer.user
    const isPlusUser = isPlus(getState())
    log(`getNewReleases::isPlusUser: ${isPlusUser}`)
    const date = calculateQueryDate({now, toggleDate, appLastTime, devBypass})
    let hasSucceeded = true
    if (date && user) {
      log(`getNewReleases::Checking for new releases since ${date}`)
      const releases = await newReleaseSearch({status: 'active', sort: 'DESC', type: isPlusUser ? 'brimolaPlus' : 'free', user, date, limit: 5})
      if (hasSignedOut()) return true
      hasSucceeded = releases !== null
      // The user may have switched the feature off during the request.
      if (releases && (devBypass || getState().settings.settings.downloadsNewEpisodes)) {
        // `now` is from before the request: episodes released since then are found by the next check.
        log(`getNewReleases::Updating appLastTime (lastDateChecked) to ${now}`)
        void dispatch(updateSettings({settingsToUpdate: {appLastTime: now}}))
        const episodeIds = filterEpisodesForDownload(releases, getState().downloads.downloadedEpisodes)
        if (releases.length === 0) log('getNewReleases::new releases query returned 0 results')
        else if (episodeIds.length === 0) log('getNewReleases::no new releases to download')
        dispatch(addPendingReleases(episodeIds))
      }
    } else {
      log('getNewReleases::Check for new releases skipped')
    }
    // Some downloads may have finished without an event.
    await dispatch(getDownloadedEpisodes())
    const isAllowed = () => !hasSignedOut() && (devBypass || getPermissions(getState()) === 'granted')
    if (isAllowed()) await dispatch(startPendingReleases(isAllowed))
    return hasSucceeded
  }

const startPendingReleases =
  (isAllowed: () => boolean): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const downloaded = new Set(getState().downloads.downloadedEpisodes.map(({episodeData}) => episodeData.episode.id))
    dispatch(dropPendingReleases(id => downloaded.has(id)))
    const isBrimolaPlus = isPlus(getState())
    const pending = getPendingReleases(getState())
    const isRunning = await Promise.all(pending.map(episodeId => isAssetDownloadingOrPending(episodeId, isBrimolaPlus)))
    const episodeIds = pending.filter((_id, index) => !isRunning[index])
    if (episodeIds.length === 0 || !isAllowed()) return
    await dispatch(cancelAllPendingDownloads(false))
    await dispatch(downloadEpisodes({episodeIds, isAutomatic: true}))
  }

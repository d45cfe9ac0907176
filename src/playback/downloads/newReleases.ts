import {debug, errorText, warn} from '#/core/logger/logger'
import {EPISODE_TYPE_TRAILER} from '#/data/content/media'
import type {DownloadedEpisodeItem, Episode, Favorite, ModelConnection} from '#/data/content/records'
import {graphqlClient} from '#/data/graphql/client'
import {newReleaseQuery} from '#/data/graphql/documents/listener'
import {watchSignOut} from '#/data/session/currentUser'
import {updateSettings} from '#/data/settings/settingsStore'
import type {AsyncAction, RootState} from '#/data/store/rootReducer'
import {isOnline, isPlus} from '#/data/store/selectors'
import {runExclusive} from '#/platform/async/runExclusive'
import {serverNow} from '#/platform/clock/clock'
import {cancelAllPendingDownloads, cancelDownloads, downloadEpisodes, getDownloadedEpisodes, ONE_HOUR, ONE_MINUTE} from './commands'
import {isAssetDownloadingOrPending} from './engine'
import {addPendingReleases, dropPendingReleases, getPendingReleases} from './pendingReleases'

// New episodes of the followed shows come to the device by themselves, when the listener wants that.

const log = (message: string) => debug(`DownloadsManager: ${message}`)

// ---- May they come now?

const hasUserCorrectNetworkType = (networkType: string | null, downloadsAllowWiFiOnly?: boolean | null): boolean =>
  downloadsAllowWiFiOnly != null && (!downloadsAllowWiFiOnly || networkType === 'wifi')

/** What is not known yet, like a network that is lost, changes nothing about what has begun. */
type Permission = 'granted' | 'refused' | 'unknown'

export function getPermissions(state: RootState): Permission {
  const {downloadsNewEpisodes, downloadsAllowWiFiOnly} = state.settings.settings
  const {networkType} = state.netInfo
  if (!downloadsNewEpisodes) return 'refused'
  if (!isOnline(state) || !state.customer.customer.user || !networkType || networkType === 'unknown') return 'unknown'
  return hasUserCorrectNetworkType(networkType, downloadsAllowWiFiOnly) ? 'granted' : 'refused'
}

/** Takes back what was started automatically. What the listener asked for goes on. */
export const stopNewReleases = (): AsyncAction<void> => (dispatch, getState) => {
  log('Auto-downloads permissions NOT granted')
  dispatch(cancelDownloads(getPendingReleases(getState())))
}

/** The user wants no new episodes any more: those under way do not come back when they change their mind. */
export const forgetNewReleases = (): AsyncAction<void> => dispatch => {
  dispatch(stopNewReleases())
  dispatch(dropPendingReleases(() => true))
}

// ---- Which are new?

const LOOK_BACK = 35 * 24 * ONE_HOUR

type Moments = {now: number; toggleDate?: number; appLastTime?: number; devBypass?: boolean}

/** From when on releases are looked for, or false within an hour of the last time. */
export function calculateQueryDate({now, toggleDate = 0, appLastTime = 0, devBypass = false}: Moments): string | false {
  const earliest = now - LOOK_BACK
  if (devBypass) return new Date(earliest).toISOString()
  const availableAfter = appLastTime + ONE_HOUR - ONE_MINUTE
  if (now < availableAfter) {
    log(`Query is within 1hr timeout window: currently: ${now}, available after ${availableAfter}`)
    return false
  }
  return new Date(Math.max(earliest, toggleDate, appLastTime)).toISOString()
}

type Search = {status: 'active'; sort: 'ASC' | 'DESC'; type: 'free' | 'brimolaPlus'; user: string; date: string; limit: number}
type Release = {episode?: Episode | null}
type Answer = {favoritesByUser?: ModelConnection<Omit<Favorite, 'series'> & {series?: {episodeReleases?: ModelConnection<Release> | null} | null}> | null}

/** Null when the server does not tell: that is not the same as none. */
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

/** Neither trailers nor what the listener has begun or has already. */
function filterEpisodesForDownload(newReleases: readonly Episode[], downloadedEpisodes: readonly DownloadedEpisodeItem[]): string[] {
  const downloaded = new Set(downloadedEpisodes.map(({episodeData}) => episodeData.episode.id))
  const unheard = newReleases.filter(({episodeType, listeningHistory}) => episodeType !== EPISODE_TYPE_TRAILER && listeningHistory?.items?.length === 0)
  return unheard.flatMap(({id}) => (downloaded.has(id) ? [] : id))
}

// ---- Getting them

/** Looks for new episodes and starts what is still to come. False: the server did not tell, and may be asked again. */
export const getNewReleases =
  (options: {devBypass?: boolean} = {}): AsyncAction<Promise<boolean>> =>
  dispatch =>
    runExclusive('getNewReleases', () => dispatch(check(options)))

const check =
  ({devBypass = false}: {devBypass?: boolean}): AsyncAction<Promise<boolean>> =>
  async (dispatch, getState) => {
    const hasLeft = watchSignOut()
    const now = serverNow()
    const {toggleDate, appLastTime} = getState().settings.settings
    const user = getState().customer.customer.user
    const date = calculateQueryDate({now, toggleDate, appLastTime, devBypass})
    let isAnswered = true
    if (date && user) {
      log(`getNewReleases::Checking for new releases since ${date}`)
      const type = isPlus(getState()) ? 'brimolaPlus' : 'free'
      const releases = await newReleaseSearch({status: 'active', sort: 'DESC', type, user, date, limit: 5})
      if (hasLeft()) return true
      isAnswered = releases !== null
      // A user who has switched the feature off meanwhile wants none of them, not even later.
      if (releases && (devBypass || getState().settings.settings.downloadsNewEpisodes)) {
        // What comes out while this answer is on its way belongs to the next one.
        void dispatch(updateSettings({settingsToUpdate: {appLastTime: now}}))
        dispatch(addPendingReleases(filterEpisodesForDownload(releases, getState().downloads.downloadedEpisodes)))
      }
    }
    // A part of the downloads may have arrived without anybody to note it.
    await dispatch(getDownloadedEpisodes())
    const isWanted = () => !hasLeft() && (devBypass || getPermissions(getState()) === 'granted')
    if (isWanted()) await dispatch(startPendingReleases(isWanted))
    return isAnswered
  }

const startPendingReleases =
  (isWanted: () => boolean): AsyncAction =>
  async (dispatch, getState) => {
    const downloaded = new Set(getState().downloads.downloadedEpisodes.map(({episodeData}) => episodeData.episode.id))
    dispatch(dropPendingReleases(id => downloaded.has(id)))
    const isBrimolaPlus = isPlus(getState())
    const pending = getPendingReleases(getState())
    const isRunning = await Promise.all(pending.map(episodeId => isAssetDownloadingOrPending(episodeId, isBrimolaPlus)))
    const episodeIds = pending.filter((_id, index) => !isRunning[index])
    if (episodeIds.length === 0 || !isWanted()) return
    await dispatch(cancelAllPendingDownloads(false))
    await dispatch(downloadEpisodes({episodeIds, isAutomatic: true}))
  }

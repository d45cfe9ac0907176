/*
 * Decides which episodes follow the current one and keeps them in the store's playlist.
 * `playlistProgramInit` starts a build: `buildQueue` picks one of three sources, gets up to five
 * following episodes, drops those that cannot be played or do not suit the app mode, and stores
 * the rest. Builds can overlap, so a result is stored only if no newer build or load has begun
 * meanwhile. `hasFailed` marks a queue that needs another try; `repairQueue` waits for the newest
 * build, reads that flag and builds again through `rebuildQueue`.
 */
import {error, errorText, trace} from '#/core/logger/logger'
import {queryCuratedMix} from '#/data/api/curatedMixes'
import {FullOrBonusEpisodeFilter, fetchEpisode, getNextEpisodeIdWithEntitlementCheck, queryAllEpisodesForSeries, queryEpisode} from '#/data/api/episodes'
import {suitsMode} from '#/data/content/appMode'
import {SORT_OLD_TO_NEW, sortEpisodes} from '#/data/content/episodeLists'
import {episodeHasAtmosTrack, getAudioMediaType, getMediaUrl, MEDIA_TYPE, type MediaType} from '#/data/content/media'
import type {Customer, DownloadedEpisodeItem, Episode, PlayerEpisode} from '#/data/content/records'
import {hasBrimolaPlus} from '#/data/content/tier'
import type {AppThunk, RootState} from '#/data/store/rootReducer'
import {isOnline, isPlus} from '#/data/store/selectors'
import {setOfflineMode} from '#/data/store/slices/audioPlayer'
import {clearPlaylist, type PlaylistType, setPlaylist, setPlaylistType} from '#/data/store/slices/playlist'
import {latestOnly} from '#/platform/async/staleResponses'
import {getDownloadedEpisodeDetails} from '#/playback/downloads/downloadedDetails'
import {getDownloadedEpisodeById} from '#/playback/downloads/fileStore'
import {handleMediaUrl} from './calculations'
import {isNewestLoadingSession, watchLoadingSessions} from './loadingSession'

/**
 * Applies before unplayable episodes are dropped, and the gaps are not filled: if two of five
 * cannot be played, the queue holds three.
 */
const QUEUE_LENGTH = 5

type Program = {episodes: PlayerEpisode[]; title: string}
const emptyProgram: Program = {episodes: [], title: ''}
/** `hasFailed` distinguishes a failure from the end of a show. */
type Attempt = Program & {hasFailed: boolean}

// ---- Finding the next episodes

/** Dates are ISO strings, so they can be compared as strings. */
const releaseOf = ({releaseDatePlus, releaseDate}: Episode) => releaseDatePlus || releaseDate || ''

/** The show's downloads released after the date, oldest first. */
export function getOfflinePlaylistEpisodes(
  downloadedEpisodes: readonly DownloadedEpisodeItem[],
  seriesID: string,
  date: string,
  count: number,
): PlayerEpisode[] {
  // The date must be strictly later, which also keeps the current episode out of its own queue.
  const episodes = downloadedEpisodes
    .map(({episodeData, seriesSmallImagePath}): PlayerEpisode => ({...episodeData.episode, seriesSmallImage: seriesSmallImagePath}))
    .filter(episode => (episode.seriesID ?? '') === seriesID && releaseOf(episode) > date)
  // Sorting comes before the cut, so the episodes kept are the ones released soonest after the
  // date.
  return sortEpisodes({episodes, sortBy: SORT_OLD_TO_NEW}).slice(0, count)
}

/**
 * One shape for all three sources; each reads just the fields it needs.
 */
type ProgramOptions = {
  playlistType: PlaylistType
  customer: Customer
  downloadedEpisodes: readonly DownloadedEpisodeItem[]
  episodeID: string
  seriesID?: string | null
  includeQueryID?: PlayerEpisode['includeQueryID']
  curatedMixId?: string | null
}

function programOfDownloads({downloadedEpisodes, episodeID, seriesID}: ProgramOptions): Program {
  const current = getDownloadedEpisodeById(episodeID, downloadedEpisodes)
  if (!current) return emptyProgram
  return {episodes: getOfflinePlaylistEpisodes(downloadedEpisodes, seriesID ?? '', releaseOf(current), QUEUE_LENGTH), title: current.series?.title ?? ''}
}

async function programOfShow({customer, episodeID, seriesID, includeQueryID}: ProgramOptions): Promise<Program> {
  const listed = await queryAllEpisodesForSeries({seriesID, filter: FullOrBonusEpisodeFilter, fetchPolicy: 'cache-first'})
  const allEpisodes = sortEpisodes({episodes: [...listed], sortBy: SORT_OLD_TO_NEW})
  const ids: string[] = []
  let nextID: string | undefined = episodeID
  // Each ID found is the starting point for the next lookup: from e1 it finds e2, then from e2 it
  // finds e3. It ends after five IDs or when nothing follows.
  while (nextID && ids.length < QUEUE_LENGTH) {
    nextID = getNextEpisodeIdWithEntitlementCheck({allEpisodes, episodeID: nextID, isEntitled: hasBrimolaPlus(customer)})
    if (nextID) ids.push(nextID)
  }
  // `Promise.all` returns results in the order of `ids`, so the queue keeps release order
  // whichever request finishes first.
  const fetched = await Promise.all(ids.map(id => queryEpisode({episodeID: id, fetchPolicy: 'cache-first'})))
  // Episodes that came back empty are left out, and the rest carry on the `includeQueryID` of the
  // current one.
  const episodes = fetched.flatMap(episode => (episode ? [{...episode, includeQueryID}] : []))
  return {episodes, title: episodes[0]?.series?.title ?? ''}
}

async function programOfCuratedMix({curatedMixId, episodeID}: ProgramOptions): Promise<Program> {
  const {episodes, title} = await queryCuratedMix({curatedMixId, fetchPolicy: 'cache-first'})
  const index = episodes.findIndex(({id}) => id === episodeID)
  // Without this check an index of -1 would make the slice below start at 0 and queue the mix from
  // its beginning.
  if (index < 0) return emptyProgram
  // The mix returns partial episodes: sharing, the lock screen, cars and receivers need all fields.
  const following = episodes.slice(index + 1, index + 1 + QUEUE_LENGTH)
  const complete = await Promise.all(following.map(({id}) => fetchEpisode({episodeID: id, fetchPolicy: 'cache-first'})))
  // `complete` lines up with `following` by position. An episode that came back empty stays in the
  // queue in its partial form.
  return {episodes: following.map((episode, position) => complete[position] ?? episode), title}
}

/**
 * The `Record` type makes a new playlist type a compile error until it has a source here.
 */
const programs: Record<PlaylistType, (options: ProgramOptions) => Program | Promise<Program>> = {
  DOWNLOADS: programOfDownloads,
  NORMAL: programOfShow,
  CURATEDMIX: programOfCuratedMix,
}

/** Never rejects. */
async function generatePlaylistProgram(options: ProgramOptions): Promise<Attempt> {
  try {
    // The `await` has to stay inside the `try`, or a rejected source would escape the `catch`.
    return {...(await programs[options.playlistType](options)), hasFailed: false}
  } catch (failure) {
    error('fetchingAllEpisodesForSeries error', {error: errorText(failure)})
    return {...emptyProgram, hasFailed: true}
  }
}

// ---- What the user can play

/** Users without the plus tier have no Dolby Atmos feed, whatever their settings are. */
export function getWantedAudioType(state: RootState): MediaType {
  const {atmosDisabledForSession, spatialAudioEnabled} = state.audioPlayer
  const {isAtmosEnabled} = state.settings.settings
  return isPlus(state) ? getAudioMediaType({atmosDisabledForSession, spatialAudioEnabled, isAtmosEnabled}).type : MEDIA_TYPE.AUDIO
}

/**
 * An episode counts as playable when a download or a network address yields a location under the
 * current connection and tier.
 */
async function isPlayable(episode: Episode, state: RootState): Promise<boolean> {
  const isBrimolaPlus = isPlus(state)
  const stored = await getDownloadedEpisodeDetails({episodeID: episode.id, downloadedEpisodes: state.downloads.downloadedEpisodes, isBrimolaPlus})
  const location = handleMediaUrl({
    downloadedEpisodePath: stored.url,
    networkUrl: getMediaUrl({episode, isBrimolaPlus, mediaType: getWantedAudioType(state)})?.url,
    hasAtmosTrack: episodeHasAtmosTrack({episode, isBrimolaPlus}),
    isConnected: isOnline(state),
  })
  return Boolean(location)
}

// ---- The queue in the store

export type QueueOptions = {
  currentEpisode?: Episode | null
  seriesID?: string | null
  isFromDownloads?: boolean
  loadingSessionID?: string
  includeQueryID?: PlayerEpisode['includeQueryID']
  isCuratedMix?: boolean
  curatedMixId?: string | null
}

/**
 * Shared by all builds, so that starting one outdates those still running.
 */
const builds = latestOnly()
/**
 * Kept so that `repairQueue` can wait for a build it did not start.
 */
let newestBuild: Promise<unknown> | undefined

/** Builds the queue that follows the episode. Without an episode it clears the queue. */
export const playlistProgramInit =
  ({currentEpisode, ...options}: QueueOptions = {}): AppThunk<Promise<void>> =>
  async dispatch => {
    if (!currentEpisode?.id) {
      trace('[PLAYLIST] Clearing Playlist')
      dispatch(clearPlaylist())
      return
    }
    const {loadingSessionID} = options
    const hasNewLoadStarted = loadingSessionID ? () => !isNewestLoadingSession(loadingSessionID) : watchLoadingSessions()
    // Stops before `buildQueue` runs, since that would outdate a running build and change the
    // playlist type.
    if (hasNewLoadStarted()) return
    newestBuild = dispatch(buildQueue(currentEpisode, options, hasNewLoadStarted))
    await newestBuild
  }

const buildQueue =
  (currentEpisode: Episode, options: QueueOptions, hasNewLoadStarted: () => boolean): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const {isFromDownloads, isCuratedMix = false, curatedMixId = null} = options
    // Has to run before the first `await`, so that builds rank by when they started and not by
    // when their data arrived.
    const isNewest = builds.begin()
    const {audioPlayer, customer, downloads} = getState()
    // Offline mode wins over the mix: a mix opened offline is followed by downloads.
    const playlistType = audioPlayer.offlineMode || isFromDownloads ? 'DOWNLOADS' : isCuratedMix ? 'CURATEDMIX' : 'NORMAL'
    trace(`[PLAYLIST] generate ${playlistType} for ${currentEpisode.id}`)
    // `curatedMixId` is stored even when the type is DOWNLOADS, because `getOrigin` recognises an
    // offline mix by it.
    dispatch(setPlaylistType({playlistType, curatedMixId}))

    const {episodes, title, hasFailed} = await generatePlaylistProgram({
      playlistType,
      customer: customer.customer,
      downloadedEpisodes: downloads.downloadedEpisodes,
      episodeID: currentEpisode.id,
      seriesID: options.seriesID,
      includeQueryID: options.includeQueryID,
      curatedMixId,
    })
    // Reads the state anew, as the connection may have changed while the episodes were fetched.
    const playable = await Promise.all(episodes.map(episode => isPlayable(episode, getState())))
    // Checked after the last `await`, so nothing can come between this check and the dispatch
    // below.
    if (hasNewLoadStarted() || !isNewest()) {
      trace('Breaking out of playlistProgramInit because playlist was cancelled')
      return
    }
    // Keep the rest of the previous queue until a retry succeeds.
    if (hasFailed) return void dispatch(setPlaylist({...getState().playlist, hasFailed}))
    const {appMode} = getState()
    // `playable` is matched by index, so this must filter the same unfiltered `episodes` array it
    // was made from.
    const playlistEpisodes = episodes.filter(({id, series}, index) => playable[index] && id !== currentEpisode.id && suitsMode(appMode, series))
    // An offline queue only holds downloads; `hasFailed` rebuilds it once online.
    const isProvisional = audioPlayer.offlineMode && !isFromDownloads
    // An empty result without a failure also lands here and replaces the previous queue: the show
    // or mix has ended.
    dispatch(setPlaylist({playlistEpisodes, playlistTitle: title, hasFailed: isProvisional}))
  }

/** Removes the episode that now plays, and all before it, without waiting for the next queue. */
export const takeFromQueue =
  (episodeID: string): AppThunk =>
  (dispatch, getState) => {
    const {playlist} = getState()
    const index = playlist.playlistEpisodes.findIndex(({id}) => id === episodeID)
    // With b, c and d queued, taking c leaves d. An episode that is not in the queue changes
    // nothing.
    if (index >= 0) dispatch(setPlaylist({...playlist, playlistEpisodes: playlist.playlistEpisodes.slice(index + 1)}))
  }

/** What the current episode was opened from, needed to reload the episode or rebuild its queue. */
export const getOrigin = (): AppThunk<Pick<QueueOptions, 'isFromDownloads' | 'isCuratedMix' | 'curatedMixId'>> => (_dispatch, getState) => {
  const {audioPlayer, playlist} = getState()
  const {playlistType, curatedMixId} = playlist
  // The DOWNLOADS type alone is ambiguous, since offline mode also sets it; this flag tells the
  // two apart.
  const isFromDownloads = audioPlayer.downloadedEpisodesOnlyInPlaylist
  // Offline, a mix is followed by downloads but is still a mix.
  const isCuratedMix = playlistType === 'CURATEDMIX' || (playlistType === 'DOWNLOADS' && !isFromDownloads && curatedMixId !== null)
  return {isFromDownloads, isCuratedMix, curatedMixId}
}

/** Builds the current episode's queue again. */
export const rebuildQueue = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const {currentEpisode} = getState().audioPlayer
  if (!currentEpisode) return
  // Must come before the build, which reads `offlineMode` to choose its source.
  if (isOnline(getState())) dispatch(setOfflineMode(false))
  const {series, includeQueryID} = currentEpisode
  // The origin is read before the new build overwrites the playlist type it is derived from.
  await dispatch(playlistProgramInit({...dispatch(getOrigin()), currentEpisode, seriesID: series?.id ?? currentEpisode.seriesID, includeQueryID}))
}

/** Waits until the queue is built, and retries once if that failed. */
export const repairQueue = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  // Returns at once if no build has been started or the last one is done.
  await newestBuild
  if (getState().playlist.hasFailed) await dispatch(rebuildQueue())
}

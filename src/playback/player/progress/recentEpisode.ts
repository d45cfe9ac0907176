import {info, trace} from '#/core/logger/logger'
import {MOST_RECENT_HISTORY_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {fetchLatestEpisodeForSeries, fetchNextSequentialEpisode} from '#/data/api/episodes'
import {getListeningHistoryByEpisodeMinimal, getRecentListeningHistoryMinimal} from '#/data/api/listeningHistory'
import {isKidsMode, suitsMode} from '#/data/content/appMode'
import {SERIES_FREQUENCY_DAILY, SERIES_ORDER_NON_SERIALIZED} from '#/data/content/media'
import {choosePlace, isEpisodeComplete, isNewer} from '#/data/content/progress'
import type {Episode, ListeningHistory, PlayerEpisode, Series} from '#/data/content/records'
import {watchSignOut} from '#/data/session/currentUser'
import {CONTINUE_LISTENING_LIMIT} from '#/data/store/actions/continueListening'
import type {AppThunk} from '#/data/store/rootReducer'
import {getPlayerPhase, isPaused} from '#/data/store/selectors'
import {setPlayerVisibility} from '#/navigation/playerVisibility'
import {reset} from '../commands'
import {setCurrentEpisode} from '../loading'
import {endOpenings, watchLoadingSessions} from '../loadingSession'
import {rebuildQueue} from '../queue'
import {type MostRecentHistory, saveBookmark, storeForNextStart} from './bookmarks'
import {getLocalListeningHistory} from './historyQueue'
import {getBase} from './saveRules'

// The episode shown in the mini player after sign-in.

/** A daily show continues with its latest episode, not the next one in order. */
const shouldFetchLatestEpisode = ({order, frequency}: Partial<Series> = {}): boolean =>
  order === SERIES_ORDER_NON_SERIALIZED && frequency === SERIES_FREQUENCY_DAILY

const validateContinueListeningEpisode = <Found extends Partial<Episode>>(episode?: Found | null): Found | null =>
  episode && !isEpisodeComplete({episode}) ? episode : null

async function fetchNextEpisode({episode}: {episode: Episode}): Promise<Partial<Episode> | null> {
  const series = episode.series ?? undefined
  const seriesID = series?.id ?? ''
  return validateContinueListeningEpisode(
    shouldFetchLatestEpisode(series) ? await fetchLatestEpisodeForSeries({seriesID}) : await fetchNextSequentialEpisode({episodeID: episode.id, seriesID}),
  )
}

/** Returns the record's episode, or the next one if it is finished. */
async function getEpisodeIdFromListeningHistory({listeningHistoryRecord}: {listeningHistoryRecord?: ListeningHistory | null}): Promise<string | null> {
  const episode = listeningHistoryRecord?.episode ?? listeningHistoryRecord?.oldEpisodes?.items?.[0]
  if (!episode?.id) return null
  const isComplete = isEpisodeComplete({percentageCompleted: listeningHistoryRecord?.percentageCompleted ?? 0})
  return isComplete ? ((await fetchNextEpisode({episode}))?.id ?? null) : episode.id
}

/** Undefined when there is no record, null when the request failed. */
async function fetchNewestRecord(isForKids: boolean, episodeID?: string): Promise<ListeningHistory | undefined | null> {
  const limit = isForKids ? CONTINUE_LISTENING_LIMIT : 1
  const records = episodeID ? await getListeningHistoryByEpisodeMinimal({episodeID}) : await getRecentListeningHistoryMinimal({limit})
  return records === null ? null : records.find(({episode}) => !isForKids || episode?.childFriendly)
}

/**
 * Loads the episode that the user most likely wants to continue, paused, unless one is loaded already. Never rejects; resolves to false when
 * the caller should retry.
 */
export const fetchAndSetRecentEpisode = (): AppThunk<Promise<boolean>> => async (dispatch, getState) => {
  const {appMode} = getState()
  // After an offline start the user may already be playing a download once the network is back.
  if (getPlayerPhase(getState()) !== 'empty') return true
  const hasNewLoadStarted = watchLoadingSessions()
  const isForKids = isKidsMode(appMode)
  const local = isForKids ? null : await getAsyncStorageItem<MostRecentHistory>(MOST_RECENT_HISTORY_KEY)
  const record = await fetchNewestRecord(isForKids, local?.episodeID)
  // The server does not know an episode that has not been played yet.
  if (!record && (record === null || !local?.episodeID)) {
    trace('fetchAndSetRecentEpisode: mostRecentHistory is empty')
    return record === undefined
  }

  const resolvedID = record ? await getEpisodeIdFromListeningHistory({listeningHistoryRecord: record}) : local?.episodeID
  const newerLocal = local?.episodeID && isNewer(local, record ?? {}) ? local : null
  if (newerLocal) {
    const {episodeID, percentageCompleted} = newerLocal
    info('Overriding percentage completed with local percentage', {episodeID, percentageCompleted})
  }
  // An episode marked as played offline is finished although the server doesn't know yet.
  const waiting = await getLocalListeningHistory(local?.episodeID ?? record?.episode?.id ?? '')
  const isComplete = isEpisodeComplete({percentageCompleted: choosePlace({here: newerLocal, waiting, server: record})?.percentageCompleted})
  if (!resolvedID || isComplete) {
    trace(`fetchAndSetRecentEpisode: isComplete ${isComplete}, episodeID ${resolvedID}`)
    return true
  }
  // The user has opened another episode meanwhile.
  if (hasNewLoadStarted()) return true

  const episodeID = newerLocal?.episodeID ?? resolvedID
  trace(`fetchAndSetRecentEpisode: ${episodeID}`)
  await dispatch(
    setCurrentEpisode({
      episodeID,
      autoPlayOnLoad: false,
      showError: false,
      resetScreenMode: true,
      isCuratedMix: local?.playlistType === 'CURATEDMIX',
      curatedMixId: local?.curatedMixId ?? null,
    }),
  )
  return getState().audioPlayer.currentEpisode !== null
}

/** False in kids mode while the player holds an episode that is not for children. */
export const suitsCurrentMode = (): AppThunk<boolean> => (_dispatch, getState) => {
  const {appMode, audioPlayer} = getState()
  return !audioPlayer.currentEpisode || suitsMode(appMode, audioPlayer.currentEpisode.series)
}

/** Call when a receiver has played an episode to its end. In kids mode it may not have been for children: the next one then returns after that mode. */
export const storeFollowingEpisode =
  (ended: PlayerEpisode): AppThunk<Promise<void>> =>
  async (_dispatch, getState) => {
    if (suitsMode(getState().appMode, ended.series)) return
    const hasSignedOut = watchSignOut()
    const episodeID = (await fetchNextEpisode({episode: ended}))?.id
    const record: MostRecentHistory = {episodeID: episodeID ?? '', historyEpisodeID: null, percentageCompleted: 0, updatedAt: ''}
    if (episodeID && !hasSignedOut()) await setAsyncStorageItem(MOST_RECENT_HISTORY_KEY, record)
  }

/**
 * Call after kids mode starts or ends. In kids mode, only children's episodes stay in the player and its queue; the previous episode returns
 * afterwards. Resolves to true if another episode may be loaded.
 */
export const applyModeToPlayer = (): AppThunk<Promise<boolean>> => async (dispatch, getState) => {
  const {appMode, audioPlayer, chromecast} = getState()
  const {currentEpisode, playerVisible} = audioPlayer
  const isForKids = isKidsMode(appMode)
  // Drop an episode that is still being fetched: it was opened before kids mode started.
  if (isForKids) endOpenings()
  if (currentEpisode) {
    // A receiver may finish its episode for others in the room, but the queue is rebuilt for children.
    const stays = chromecast.connected || (isForKids ? dispatch(suitsCurrentMode()) : !isPaused(getState()))
    if (stays) {
      void dispatch(rebuildQueue())
      return false
    }
    // Restored after kids mode, even if it was never played. A finished episode is not restored, so it must not replace the stored one.
    if (isForKids && !isEpisodeComplete({percentageCompleted: getBase()?.percentageCompleted})) await dispatch(storeForNextStart(currentEpisode))
    // The episode left in the player belongs to the previous mode.
    void dispatch(saveBookmark({usePlayerInProgress: true, shouldSaveMostRecentHistory: isForKids}))
  }
  if (playerVisible) dispatch(setPlayerVisibility(false))
  await dispatch(reset())
  return true
}

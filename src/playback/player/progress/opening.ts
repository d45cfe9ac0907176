import {info, trace} from '#/core/logger/logger'
import {MOST_RECENT_HISTORY_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {fetchLatestEpisodeForSeries, fetchNextSequentialEpisode} from '#/data/api/episodes'
import {getListeningHistoryByEpisodeMinimal, getRecentListeningHistoryMinimal} from '#/data/api/listeningHistory'
import {isKidsMode, suitsMode} from '#/data/content/appMode'
import {SERIES_FREQUENCY_DAILY, SERIES_ORDER_NON_SERIALIZED} from '#/data/content/media'
import {choosePlace, isEpisodeComplete, isNewer} from '#/data/content/progress'
import type {Episode, ListeningHistory, PlayerEpisode, Series} from '#/data/content/records'
import {CONTINUE_LISTENING_LIMIT} from '#/data/store/actions/continueListening'
import type {AsyncAction} from '#/data/store/rootReducer'
import {isPaused} from '#/data/store/selectors'
import {setPlayerVisibility} from '#/navigation/playerVisibility'
import {reset} from '../commands'
import {setCurrentEpisode} from '../loading'
import {endOpenings, watchLoadingSessions} from '../loadingSession'
import {rebuildQueue} from '../queue'
import {type MostRecentHistory, saveBookmark} from './bookmarks'
import {getLocalListeningHistory} from './historyQueue'
import {listening} from './position'

// The episode that waits in the mini player after sign-in.

/** Yesterday's news is not what a listener goes on with. */
export const shouldFetchLatestEpisode = ({order, frequency}: Partial<Series> = {}): boolean =>
  order === SERIES_ORDER_NON_SERIALIZED && frequency === SERIES_FREQUENCY_DAILY

export const validateContinueListeningEpisode = <Found extends Partial<Episode>>(episode?: Found | null): Found | null =>
  episode && !isEpisodeComplete({episode}) ? episode : null

export async function fetchNextEpisode({episode}: {episode: Episode}): Promise<Partial<Episode> | null> {
  const series = episode.series ?? undefined
  const seriesID = series?.id ?? ''
  return validateContinueListeningEpisode(
    shouldFetchLatestEpisode(series) ? await fetchLatestEpisodeForSeries({seriesID}) : await fetchNextSequentialEpisode({episodeID: episode.id, seriesID}),
  )
}

/** The record's episode, or the next one when it is finished. */
export async function getEpisodeIdFromListeningHistory({listeningHistoryRecord}: {listeningHistoryRecord?: ListeningHistory | null}): Promise<string | null> {
  const episode = listeningHistoryRecord?.episode ?? listeningHistoryRecord?.oldEpisodes?.items?.[0]
  if (!episode?.id) return null
  const isComplete = isEpisodeComplete({percentageCompleted: listeningHistoryRecord?.percentageCompleted ?? 0})
  return isComplete ? ((await fetchNextEpisode({episode}))?.id ?? null) : episode.id
}

/** Undefined when there is none, null when the server does not tell. */
async function fetchNewestRecord(isForKids: boolean, episodeID?: string): Promise<ListeningHistory | undefined | null> {
  const limit = isForKids ? CONTINUE_LISTENING_LIMIT : 1
  const records = episodeID ? await getListeningHistoryByEpisodeMinimal({episodeID}) : await getRecentListeningHistoryMinimal({limit})
  return records === null ? null : records.find(({episode}) => !isForKids || episode?.childFriendly)
}

/**
 * Loads what the listener is most likely to go on with, paused, unless an episode is loaded already. Never rejects: false means that the
 * server did not tell, and may be asked again.
 */
export const fetchAndSetRecentEpisode = (): AsyncAction<Promise<boolean>> => async (dispatch, getState) => {
  const {appMode, audioPlayer} = getState()
  // Who started without a network may be listening to a download by the time that it is back.
  if (audioPlayer.currentEpisode || audioPlayer.loadingSessionsInProgress.length > 0) return true
  const hasNewLoadBegun = watchLoadingSessions()
  const isForKids = isKidsMode(appMode)
  const local = isForKids ? null : await getAsyncStorageItem<MostRecentHistory>(MOST_RECENT_HISTORY_KEY)
  const record = await fetchNewestRecord(isForKids, local?.episodeID)
  if (!record) {
    trace('fetchAndSetRecentEpisode: mostRecentHistory is empty')
    return record === undefined
  }

  const resolvedID = await getEpisodeIdFromListeningHistory({listeningHistoryRecord: record})
  const newerLocal = local?.episodeID && isNewer(local, record) ? local : null
  if (newerLocal) {
    const {episodeID, percentageCompleted} = newerLocal
    info('Overriding percentage completed with local percentage', {episodeID, percentageCompleted})
  }
  // What was marked as played in a tunnel is done before the server knows.
  const waiting = await getLocalListeningHistory(local?.episodeID ?? record.episode?.id ?? '')
  const isComplete = isEpisodeComplete({percentageCompleted: choosePlace({here: newerLocal, waiting, server: record})?.percentageCompleted})
  if (!resolvedID || isComplete) {
    trace(`fetchAndSetRecentEpisode: isComplete ${isComplete}, episodeID ${resolvedID}`)
    return true
  }
  // The listener was quicker.
  if (hasNewLoadBegun()) return true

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

/** False while children have the phone and the player holds an episode that is not for them. */
export const suitsCurrentMode = (): AsyncAction<boolean> => (_dispatch, getState) => {
  const {appMode, audioPlayer} = getState()
  return !audioPlayer.currentEpisode || suitsMode(appMode, audioPlayer.currentEpisode.series)
}

const keepWaitingEpisode =
  ({id, historyEpisodeId = null}: PlayerEpisode): AsyncAction =>
  async (_dispatch, getState) => {
    const {audioPlayer, playlist} = getState()
    const {playlistType, curatedMixId} = playlist
    const place = {percentageCompleted: audioPlayer.percentageCompleted, updatedAt: listening.value.place?.updatedAt ?? ''}
    const record: MostRecentHistory = {episodeID: id, historyEpisodeID: historyEpisodeId, ...place, playlistType, curatedMixId}
    await setAsyncStorageItem(MOST_RECENT_HISTORY_KEY, record)
  }

/**
 * The children's home page has been opened or left. Nothing but a children's show stays in the player or follows there, and what waited before
 * comes back afterwards. Resolves to whether another episode may open.
 */
export const makeRoomForMode = (): AsyncAction<Promise<boolean>> => async (dispatch, getState) => {
  const {appMode, audioPlayer, chromecast} = getState()
  const {currentEpisode, playerVisible} = audioPlayer
  const isForKids = isKidsMode(appMode)
  // An episode that is still on its way was not asked for by the children.
  if (isForKids) endOpenings()
  if (currentEpisode) {
    // Others in the room may listen to the end of what a receiver plays, but not to what would follow.
    const stays = chromecast.connected || (isForKids ? dispatch(suitsCurrentMode()) : !isPaused(getState()))
    if (stays) {
      void dispatch(rebuildQueue())
      return false
    }
    // It comes back after the children, also when it was only waiting here.
    if (isForKids) await dispatch(keepWaitingEpisode(currentEpisode))
    // What is left belongs to the other mode.
    void dispatch(saveBookmark({usePlayerInProgress: true, shouldSaveMostRecentHistory: isForKids}))
  }
  if (playerVisible) dispatch(setPlayerVisibility(false))
  await dispatch(reset())
  return true
}

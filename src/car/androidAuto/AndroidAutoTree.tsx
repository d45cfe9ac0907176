import {useEffect, useEffectEvent, useState} from 'react'
import {useNonInitialEffect} from '#/core/hooks/useNonInitialEffect'
import {trace} from '#/core/logger/logger'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {COLLECTION_TYPE_CONTINUE_LISTENING, COLLECTION_TYPE_NEW_EPISODES} from '#/data/content/collectionTypes'
import {sortByKeyAscending} from '#/data/content/episodeLists'
import {isEpisodeComplete} from '#/data/content/progress'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import type {AppThunk} from '#/data/store/rootReducer'
import {getPlayerPhase, isCurrentEpisode, isOffline} from '#/data/store/selectors'
import {setAndroidAutoEvent, setHasAttachedToAndroidAuto} from '#/data/store/slices/media'
import {appStore} from '#/data/store/store'
import {BrimolaAndroidAuto} from '#/platform/androidAuto/androidAuto'
import {useFollowedShows} from '../followedShows'
import {generateEpisodeItem, getViewer, withProgress} from '../items'
import {playItem} from '../play'
import {useCarHome} from '../useCarHome'
import {useDownloadItems} from '../useDownloadItems'
import {ANDROID_AUTO_SCREEN, getEmptyMessage, ITEM_TYPE, NO_DOWNLOADS} from '../vocabulary'
import {readChosenEpisode, readTreeEvent, type TreeEvent} from './nodes'
import {createPageAnswers} from './pageAnswers'
import {createTreeLists} from './treeLists'

type Lists = ReturnType<typeof createTreeLists>

const names = BrimolaAndroidAuto.getConstants()

/** Responds to the requests of the user's car for lists of the browse tree. */
export function AndroidAutoTree() {
  const dispatch = useAppDispatch()
  const [lists] = useState(createTreeLists)
  const [pages] = useState(createPageAnswers)
  const refreshHome = useHome(lists)
  useMyLibrary(lists)
  useDownloads(lists)
  useCurrentEpisodeDetailText()

  const onOpened = useEffectEvent((event: TreeEvent) => {
    const {type, id} = event.list
    trace(`[AndroidAutoRoot] TREE_ITEM_SELECTED: ${id}`)
    if (type === COLLECTION_TYPE_CONTINUE_LISTENING || type === COLLECTION_TYPE_NEW_EPISODES) refreshHome()
    else if (event.curPage === 0) pages.removeIfStale(event.list)
  })
  const onNeeded = useEffectEvent((event: TreeEvent) => {
    const {type, id} = event.list
    trace(`[AndroidAutoRoot] TREE_NEEDS_DATA: ${type}`)
    if (id === names.AA_HOME) dispatch(setHasAttachedToAndroidAuto(true))
    if (lists.resend(id) || isRoot(id)) return // a root that is still loading is sent once it is ready
    void pages.respond(event)
  })
  useEffect(() => {
    dispatch(setHasAttachedToAndroidAuto(true))
    const offTree = BrimolaAndroidAuto.on(names.TREE_ITEM_SELECTED, payload => {
      const event = readTreeEvent(payload)
      if (event.mode === names.SELECTED) onOpened(event)
      if (event.mode === names.NEEDS_DATA) onNeeded(event)
    })
    const offEpisodes = BrimolaAndroidAuto.on(names.EPISODE_SELECTED, payload => {
      const {type, ...episode} = readChosenEpisode(payload)
      if (type !== ITEM_TYPE.EPISODE) return trace(`[AndroidAutoRoot] Invalid Type (Expecting Episode): ${type}`)
      dispatch(attributeToCar(episode.id))
      void dispatch(playItem(episode))
    })
    return () => {
      offTree()
      offEpisodes()
    }
  }, [dispatch])
  return null
}

/** Attributes the player's next event to the car: "load" for a new episode, "play" for one that is already loaded. */
const attributeToCar =
  (episodeID: string): AppThunk =>
  (dispatch, getState) => {
    const isReady = isCurrentEpisode(getState(), episodeID) && getPlayerPhase(getState()) === 'ready'
    dispatch(setAndroidAutoEvent({event: isReady ? EVENTS.PLAYER_PLAY : EVENTS.PLAYER_ONLOAD}))
  }

const NOT_AVAILABLE = getEmptyMessage({isOffline: true})

const isRoot = (id: string) => id === names.AA_HOME || id === names.AA_LIBRARY || id === names.AA_DOWNLOADS

/** Sends Home and the entries of its rows. Returns a function that fetches them again. */
function useHome(lists: Lists) {
  const {rows, refresh} = useCarHome()
  const isWithoutNetwork = useAppSelector(isOffline)
  useEffect(() => {
    if (isWithoutNetwork && !rows) trace('[AndroidAuto] - Offline, not initializing')
    // Sent even when there are no rows, or the car would keep waiting.
    if (isWithoutNetwork || rows === null) lists.show(names.AA_HOME, [], NOT_AVAILABLE)
    if (!rows) return
    lists.show(names.AA_HOME, rows)
    for (const {id, items = []} of rows) lists.show(id, items)
  }, [lists, rows, isWithoutNetwork])
  // Tracked once per load, not on each refresh.
  const [isFilling, isFilled] = [rows === undefined && !isWithoutNetwork, Boolean(rows)]
  useEffect(() => {
    if (isFilling) {
      trace('[AndroidAuto] - Initialize Home')
      trackEvent(EVENTS.ANDROID_AUTO_LOADING, {screen_name: ANDROID_AUTO_SCREEN})
    }
    if (isFilled) trackEvent(EVENTS.ANDROID_AUTO_LOADED, {screen_name: ANDROID_AUTO_SCREEN})
  }, [isFilling, isFilled])

  const refreshShown = useEffectEvent(() => {
    if (rows) void refresh()
  })
  const isContinueListeningEmpty = rows?.some(({type, items}) => type === COLLECTION_TYPE_CONTINUE_LISTENING && !items?.length)
  const refreshEmpty = useEffectEvent(() => {
    if (isContinueListeningEmpty) void refresh()
  })
  const hasEnded = useAppSelector(state => state.audioPlayer.trackEnded)
  const followed = useAppSelector(state => state.favoritesList.favorites)
  const lastSavedID = useAppSelector(state => state.carplay.episodeDataForRefetch?.episodeID)
  useNonInitialEffect(() => refreshShown(), [hasEnded, followed])
  useNonInitialEffect(() => refreshEmpty(), [lastSavedID])
  return () => void refresh()
}

function useMyLibrary(lists: Lists) {
  const shows = useFollowedShows()
  const isWithoutNetwork = useAppSelector(isOffline)
  useEffect(() => trace('[AndroidAuto] - Initialize My Library'), [])
  useEffect(() => {
    if (shows)
      lists.show(
        names.AA_LIBRARY,
        sortByKeyAscending([...shows], ({text}) => text),
      )
    else if (isWithoutNetwork || shows === null) lists.show(names.AA_LIBRARY, [], NOT_AVAILABLE)
  }, [lists, shows, isWithoutNetwork])
}

function useDownloads(lists: Lists) {
  const items = useDownloadItems()
  useEffect(() => trace(`[AndroidAuto] - Initialize Download - ${appStore.getState().downloads.downloadedEpisodes.length} Downloads`), [])
  useEffect(() => lists.show(names.AA_DOWNLOADS, items, NO_DOWNLOADS), [lists, items])
}

/** Keeps the remaining minutes up to date in every entry of the current episode. */
function useCurrentEpisodeDetailText() {
  const episode = useAppSelector(state => state.audioPlayer.currentEpisode)
  const minutesRemaining = useAppSelector(state => state.audioPlayer.minutesRemaining)
  // 0 minutes remaining is not enough: a very short episode starts with that.
  const isPlayed = useAppSelector(({audioPlayer}) => audioPlayer.minutesRemaining === 0 && isEpisodeComplete(audioPlayer))
  useEffect(() => {
    if (!episode || minutesRemaining === null) return
    const item = generateEpisodeItem(getViewer(appStore.getState()), episode)
    const {detailText} = isPlayed ? withProgress(item, 100) : item
    BrimolaAndroidAuto.findAndUpdateChild(episode.id, {subtitle: detailText})
  }, [episode, minutesRemaining, isPlayed])
}

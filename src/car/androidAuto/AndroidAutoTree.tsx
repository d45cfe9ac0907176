import {useEffect, useEffectEvent, useState} from 'react'
import {useNonInitialEffect} from '#/core/hooks/useNonInitialEffect'
import {trace} from '#/core/logger/logger'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {COLLECTION_TYPE_CONTINUE_LISTENING, COLLECTION_TYPE_NEW_EPISODES} from '#/data/content/collectionTypes'
import {sortByKeyAscending} from '#/data/content/episodeLists'
import {isEpisodeComplete} from '#/data/content/progress'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import type {AsyncAction} from '#/data/store/rootReducer'
import {isCurrentEpisode, isOffline} from '#/data/store/selectors'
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

/** Answers what a listener's car asks of the browse tree. */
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
    else if (event.curPage === 0) pages.renewOutdated(event.list)
  })
  const onNeeded = useEffectEvent((event: TreeEvent) => {
    const {type, id} = event.list
    trace(`[AndroidAutoRoot] TREE_NEEDS_DATA: ${type}`)
    if (id === names.AA_HOME) dispatch(setHasAttachedToAndroidAuto(true))
    if (lists.repeat(id) || isRoot(id)) return // a root that is still on its way comes by itself
    void pages.answer(event)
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
      dispatch(expectEventOf(episode.id))
      void dispatch(playItem(episode))
    })
    return () => {
      offTree()
      offEpisodes()
    }
  }, [dispatch])
  return null
}

/** The player's next event is the car's: an episode that it has to load, or the play of the one that waits in it. */
const expectEventOf =
  (episodeID: string): AsyncAction<void> =>
  (dispatch, getState) => {
    const {playheadStartPosition, shouldRetryOnPlay} = getState().audioPlayer
    const isReady = isCurrentEpisode(getState(), episodeID) && playheadStartPosition != null && !shouldRetryOnPlay
    dispatch(setAndroidAutoEvent({event: isReady ? EVENTS.PLAYER_PLAY : EVENTS.PLAYER_ONLOAD}))
  }

const OUT_OF_REACH = getEmptyMessage({isOffline: true})

const isRoot = (id: string) => id === names.AA_HOME || id === names.AA_LIBRARY || id === names.AA_DOWNLOADS

/** Home and what stands in its rows. Gives the function that asks for it anew. */
function useHome(lists: Lists) {
  const {rows, refresh} = useCarHome()
  const cannotAsk = useAppSelector(isOffline)
  useEffect(() => {
    // Nothing is an answer, too: without one the car waits.
    if (cannotAsk || rows === null) lists.show(names.AA_HOME, [], OUT_OF_REACH)
    if (!rows) return
    lists.show(names.AA_HOME, rows)
    for (const {id, items = []} of rows) lists.show(id, items)
  }, [lists, rows, cannotAsk])
  // Once each time that the tree is filled, however often its rows are refreshed later.
  const [isFilling, isFilled] = [rows === undefined && !cannotAsk, Boolean(rows)]
  useEffect(() => {
    if (isFilling) trackEvent(EVENTS.ANDROID_AUTO_LOADING, {screen_name: ANDROID_AUTO_SCREEN})
    if (isFilled) trackEvent(EVENTS.ANDROID_AUTO_LOADED, {screen_name: ANDROID_AUTO_SCREEN})
  }, [isFilling, isFilled])

  const refreshShown = useEffectEvent(() => {
    if (rows) void refresh()
  })
  const hasBegunNothing = rows?.some(({type, items}) => type === COLLECTION_TYPE_CONTINUE_LISTENING && !items?.length)
  const refreshEmpty = useEffectEvent(() => {
    if (hasBegunNothing) void refresh()
  })
  const hasEnded = useAppSelector(state => state.audioPlayer.trackEnded)
  const followed = useAppSelector(state => state.favoritesList.favorites)
  const begun = useAppSelector(state => state.carplay.episodeDataForRefetch?.episodeID)
  useNonInitialEffect(() => refreshShown(), [hasEnded, followed])
  useNonInitialEffect(() => refreshEmpty(), [begun])
  return () => void refresh()
}

function useMyLibrary(lists: Lists) {
  const shows = useFollowedShows()
  const cannotAsk = useAppSelector(isOffline)
  useEffect(() => {
    if (shows)
      lists.show(
        names.AA_LIBRARY,
        sortByKeyAscending([...shows], ({text}) => text),
      )
    else if (cannotAsk || shows === null) lists.show(names.AA_LIBRARY, [], OUT_OF_REACH)
  }, [lists, shows, cannotAsk])
}

function useDownloads(lists: Lists) {
  const items = useDownloadItems()
  useEffect(() => lists.show(names.AA_DOWNLOADS, items, NO_DOWNLOADS), [lists, items])
}

/** The entry of the episode that plays says how much of it is left, wherever it stands. */
function useCurrentEpisodeDetailText() {
  const episode = useAppSelector(state => state.audioPlayer.currentEpisode)
  const minutesRemaining = useAppSelector(state => state.audioPlayer.minutesRemaining)
  // A very short episode has no whole minute left when it begins.
  const isPlayed = useAppSelector(({audioPlayer}) => audioPlayer.minutesRemaining === 0 && isEpisodeComplete(audioPlayer))
  useEffect(() => {
    if (!episode || minutesRemaining === null) return
    const item = generateEpisodeItem(getViewer(appStore.getState()), episode)
    const {detailText} = isPlayed ? withProgress(item, 100) : item
    BrimolaAndroidAuto.findAndUpdateChild(episode.id, {subtitle: detailText})
  }, [episode, minutesRemaining, isPlayed])
}

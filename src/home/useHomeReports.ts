import {useNavigation} from '@react-navigation/native'
import {useContext, useEffect, useEffectEvent, useRef} from 'react'
import {runAfterInteractions} from '#/core/interactions'
import {endEmbraceTrace, startEmbraceTrace} from '#/core/logger/spans'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {
  COLLECTION_TYPE_CONTINUE_LISTENING,
  COLLECTION_TYPE_FILTER_CONTINUE_LISTENING,
  COLLECTION_TYPE_FILTER_NEW_EPISODES,
  COLLECTION_TYPE_NEW_EPISODES,
} from '#/data/content/collectionTypes'
import {isEpisodeExclusive} from '#/data/content/media'
import type {Episode, ScreenContentCollection} from '#/data/content/records'
import {SCREEN_HOME} from '#/data/screens'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import type {AppThunk} from '#/data/store/rootReducer'
import {isEpisodeHeard, isPlus} from '#/data/store/selectors'
import {CollectionContext, type HeroInfo, type Loaded} from './contexts'
import type {Wordmark} from './wordmarks/wordmarks'

const SPAN = `${SCREEN_HOME} Screen`
const screen = {screen_name: SCREEN_HOME}

const homeLoaded = ({showName, seasonName, episodeName, trailerFilename, showTypes, destination, actionType}: HeroInfo) => ({
  ...screen,
  hero_show_name: showName,
  hero_season_name: seasonName,
  hero_episode_name: episodeName,
  trailer_filename: trailerFilename,
  show_types: showTypes,
  destination,
  actionType,
})

const CONTINUE_LISTENING: unknown[] = [COLLECTION_TYPE_CONTINUE_LISTENING, COLLECTION_TYPE_FILTER_CONTINUE_LISTENING]
const NEW_EPISODES: unknown[] = [COLLECTION_TYPE_NEW_EPISODES, COLLECTION_TYPE_FILTER_NEW_EPISODES]

type Shelves = {rows: ScreenContentCollection[]; newEpisodesLoaded: Loaded; favoriteEpisodes: Episode[]}

/** Counts the rows that are not empty. The cards of personal rows are in the store, and rows further down may not have been rendered yet. */
const countShelves =
  ({rows, newEpisodesLoaded, favoriteEpisodes}: Shelves): AppThunk<number> =>
  (_dispatch, getState) => {
    const state = getState()
    const isUnplayed = (episode: Episode) => !isEpisodeHeard(state, episode)
    const isStarted = (episode: Episode) => isUnplayed(episode) && (isPlus(state) || !isEpisodeExclusive({episode}))
    return rows.filter(({contentCollection}) => {
      const type = contentCollection?.type
      if (CONTINUE_LISTENING.includes(type)) return state.listeningHistory.continueListeningEpisodes.some(isStarted)
      if (NEW_EPISODES.includes(type)) return newEpisodesLoaded || favoriteEpisodes.some(isUnplayed)
      return contentCollection?.contentCollectionItems?.items?.length
    }).length
  }

type HomeReports = {rows: ScreenContentCollection[]; favoriteEpisodes: Episode[]; wordmark: Wordmark | null; onLeave(): void}

/** Analytics events and performance traces of the home screen. */
export function useHomeReports({rows, favoriteEpisodes, wordmark, onLeave}: HomeReports) {
  const dispatch = useAppDispatch()
  const {heroInfo, newEpisodesLoaded} = useContext(CollectionContext)
  const isCurrent = useAppSelector(state => state.screen.currentScreen === SCREEN_HOME)
  const navigation = useNavigation()

  useEffect(() => {
    startEmbraceTrace(SPAN)
    trackEvent(EVENTS.HOME_LOADING, screen)
  }, [])

  const hasHero = heroInfo !== null
  useEffect(() => {
    if (hasHero) endEmbraceTrace(SPAN)
  }, [hasHero])

  useEffect(() => {
    if (isCurrent && heroInfo) runAfterInteractions(() => trackEvent(EVENTS.HOME_LOADED, homeLoaded(heroInfo)))
  }, [isCurrent, heroInfo])

  const leave = useEffectEvent(() => {
    const shelves = dispatch(countShelves({rows, newEpisodesLoaded, favoriteEpisodes}))
    trackEvent(EVENTS.HOME_SHELF_DEPTH, {...screen, shelves_displayed: 1, shelves_available: shelves})
    onLeave()
  })
  useEffect(() => navigation.addListener('blur', () => void runAfterInteractions(() => leave())), [navigation])

  const seenName = useRef<string>(undefined)
  const name = wordmark?.name
  useEffect(() => {
    if (name === undefined || name === seenName.current) return
    if (seenName.current !== undefined) {
      trackEvent(EVENTS.WORDMARK_SELECTOR_UPDATED, {...screen, new_homescreen: name, previous_homescreen: seenName.current})
    }
    seenName.current = name
  }, [name])
}

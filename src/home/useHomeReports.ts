import {useNavigation} from '@react-navigation/native'
import {useContext, useEffect, useEffectEvent, useRef} from 'react'
import {EVENTS} from '#/core/analytics/events'
import {trackEvent} from '#/core/analytics/track'
import {runAfterInteractions} from '#/core/interactions'
import {endEmbraceTrace, startEmbraceTrace} from '#/core/logger/spans'
import type {ScreenContentCollection} from '#/data/content/records'
import {useAppSelector} from '#/data/store/hooks'
import {SCREEN_HOME} from '#/navigation/screens'
import {CollectionContext, type HeroInfo} from './contexts'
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

type HomeReports = {rows: ScreenContentCollection[]; wordmark: Wordmark | null; onLeave(): void}

/** What analytics and monitoring learn of the home screen. */
export function useHomeReports({rows, wordmark, onLeave}: HomeReports) {
  const {heroInfo, continueListeningLoaded, newEpisodesLoaded} = useContext(CollectionContext)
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
    const filled = rows.filter(({contentCollection}) => contentCollection?.contentCollectionItems?.items?.length).length
    const shelves = filled + continueListeningLoaded + newEpisodesLoaded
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

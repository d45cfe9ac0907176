import {useContext, useEffect, useEffectEvent, useMemo, useState} from 'react'
import type {StyleProp, ViewStyle} from 'react-native'
import {shallowEqual} from 'react-redux'
import {Carousel, type CarouselCard} from '#/catalogue/carousels/Carousel'
import {getFilteredEpisodesByAppMode} from '#/data/content/appMode'
import type {Episode, ScreenContentCollection} from '#/data/content/records'
import {SCREEN_HOME} from '#/data/screens'
import {useAppSelector} from '#/data/store/hooks'
import {isEpisodeHeard, isOffline} from '#/data/store/selectors'
import {latestOnly} from '#/platform/async/staleResponses'
import {fetchNewEpisodesFromMyShows} from '#/shows/follow/favoritesActions'
import {shouldRefetchNewEpisodes} from './collectionRules'
import {CollectionContext} from './contexts'
import {NewEpisodesCard} from './NewEpisodesCard'

type NewEpisodesProps = {
  collection: ScreenContentCollection
  rowIndex: number
  /** What came with the home screen; the row asks for its own list once it is seen. */
  items?: Episode[]
  genre?: string | null
  containerStyle?: StyleProp<ViewStyle>
}

const drawCard = ({item, index, shelfName, itemRowIndex}: CarouselCard<Episode>) => (
  <NewEpisodesCard episode={item} columnIndex={index} shelfName={shelfName} rowIndex={itemRowIndex} />
)

/** The newest episode of each followed show, unless it has been heard. */
export function NewEpisodes({collection, items, genre, ...place}: NewEpisodesProps) {
  const {enabled, mode} = useAppSelector(state => state.appMode)
  const limit = useAppSelector(state => state.config.home_screen_new_episodes_display_limit)
  const canFetch = !useAppSelector(isOffline)
  const isFocused = useAppSelector(state => state.screen.currentScreen === SCREEN_HOME)
  const currentEpisodeId = useAppSelector(state => state.audioPlayer.currentEpisode?.id)
  const trackEnded = useAppSelector(state => state.audioPlayer.trackEnded)
  const {setNewEpisodesLoaded} = useContext(CollectionContext)
  const [episodes, setEpisodes] = useState<Episode[]>(items ?? [])

  const [loads] = useState(latestOnly)
  const load = useEffectEvent(async () => {
    const isNewest = loads.begin()
    const fetched = await fetchNewEpisodesFromMyShows()
    if (fetched && isNewest()) setEpisodes(fetched)
  })

  // Without a network the answer would be an empty list, and the row would go.
  // biome-ignore lint/correctness/useExhaustiveDependencies(items): the screen was loaded again
  useEffect(() => {
    if (isFocused && canFetch) void load()
  }, [isFocused, canFetch, items])

  // Once for each end: the episode may stay in the list.
  const checkEnd = useEffectEvent((question: {currentEpisodeId?: string; trackEnded: boolean}) => {
    if (shouldRefetchNewEpisodes({...question, episodes, isFocused})) void load()
  })
  useEffect(() => checkEnd({currentEpisodeId, trackEnded}), [currentEpisodeId, trackEnded])

  const unheard = useAppSelector(state => episodes.filter(episode => !isEpisodeHeard(state, episode)), shallowEqual)
  useEffect(() => setNewEpisodesLoaded(unheard.length > 0 ? 1 : 0), [unheard, setNewEpisodesLoaded])

  const shown = useMemo(() => getFilteredEpisodesByAppMode({enabled, mode, episodes: unheard, limit, genre}), [enabled, mode, unheard, limit, genre])
  if (shown.length === 0) return null
  return <Carousel heading={collection.contentCollection?.label ?? ''} items={shown} renderItem={drawCard} {...place} />
}

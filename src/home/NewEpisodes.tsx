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
  /** Initial episodes, from the response for the whole screen. The row fetches its own list once Home is focused. */
  items?: Episode[]
  genre?: string | null
  containerStyle?: StyleProp<ViewStyle>
}

const renderCard = ({item, index, shelfName, itemRowIndex}: CarouselCard<Episode>) => (
  <NewEpisodesCard episode={item} columnIndex={index} shelfName={shelfName} rowIndex={itemRowIndex} />
)

/** The newest episode of each followed show, without those that the user has played. */
export function NewEpisodes({collection, items, genre, ...place}: NewEpisodesProps) {
  const {enabled, mode} = useAppSelector(state => state.appMode)
  const limit = useAppSelector(state => state.config.home_screen_new_episodes_display_limit)
  const canFetch = !useAppSelector(isOffline)
  const isFocused = useAppSelector(state => state.screen.currentScreen === SCREEN_HOME)
  const currentEpisodeId = useAppSelector(state => state.audioPlayer.currentEpisode?.id)
  const trackEnded = useAppSelector(state => state.audioPlayer.trackEnded)
  const {setNewEpisodesLoaded} = useContext(CollectionContext)
  const [episodes, setEpisodes] = useState<Episode[]>(items ?? [])

  const [requests] = useState(latestOnly)
  const load = useEffectEvent(async () => {
    const isLatest = requests.begin()
    const fetched = await fetchNewEpisodesFromMyShows()
    if (fetched && isLatest()) setEpisodes(fetched)
  })

  // Offline, the result would be an empty list, and the row would disappear.
  // biome-ignore lint/correctness/useExhaustiveDependencies(items): refetch when the screen has been reloaded
  useEffect(() => {
    if (isFocused && canFetch) void load()
  }, [isFocused, canFetch, items])

  // An effect event, so that this runs only once per finished episode: the episode may stay in the list.
  const refetchAfterEnd = useEffectEvent((playback: {currentEpisodeId?: string; trackEnded: boolean}) => {
    if (shouldRefetchNewEpisodes({...playback, episodes, isFocused})) void load()
  })
  useEffect(() => refetchAfterEnd({currentEpisodeId, trackEnded}), [currentEpisodeId, trackEnded])

  const unplayed = useAppSelector(state => episodes.filter(episode => !isEpisodeHeard(state, episode)), shallowEqual)
  useEffect(() => setNewEpisodesLoaded(unplayed.length > 0 ? 1 : 0), [unplayed, setNewEpisodesLoaded])

  const shown = useMemo(() => getFilteredEpisodesByAppMode({enabled, mode, episodes: unplayed, limit, genre}), [enabled, mode, unplayed, limit, genre])
  if (shown.length === 0) return null
  return <Carousel heading={collection.contentCollection?.label ?? ''} items={shown} renderItem={renderCard} {...place} />
}

import {useMemo} from 'react'
import type {StyleProp, ViewStyle} from 'react-native'
import {shallowEqual} from 'react-redux'
import {Carousel, type CarouselCard} from '#/catalogue/carousels/Carousel'
import {PlaceholderCarousel} from '#/catalogue/carousels/PlaceholderCarousel'
import {getFilteredEpisodesByAppMode} from '#/data/content/appMode'
import {isEpisodeExclusive} from '#/data/content/media'
import type {Episode, ScreenContentCollection} from '#/data/content/records'
import {useAppSelector} from '#/data/store/hooks'
import type {RootState} from '#/data/store/rootReducer'
import {isEpisodeHeard} from '#/data/store/selectors'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {ContinueListeningCard} from './ContinueListeningCard'

type ContinueListeningProps = {
  collection: ScreenContentCollection
  rowIndex: number
  /** Whether the list is still loading. */
  isPending?: boolean
  genre?: string | null
  containerStyle?: StyleProp<ViewStyle>
}

const renderCard = ({item, index, shelfName, itemRowIndex}: CarouselCard<Episode>) => (
  <ContinueListeningCard episode={item} columnIndex={index} shelfName={shelfName} rowIndex={itemRowIndex} />
)

/** Optimistic update: removes finished episodes before the server's next list, which may be delayed by a bad network. */
const selectUnfinished = (state: RootState) => state.listeningHistory.continueListeningEpisodes.filter(episode => !isEpisodeHeard(state, episode))

/** The episodes that the user has started. */
export function ContinueListening({collection, isPending = false, genre, ...place}: ContinueListeningProps) {
  const isPlusUser = useIsEntitled()
  const unfinished = useAppSelector(selectUnfinished, shallowEqual)
  const {enabled, mode} = useAppSelector(state => state.appMode)

  const playable = useMemo(() => (isPlusUser ? unfinished : unfinished.filter(episode => !isEpisodeExclusive({episode}))), [isPlusUser, unfinished])
  const episodes = useMemo(() => getFilteredEpisodesByAppMode({enabled, mode, episodes: playable, genre}), [enabled, mode, playable, genre])

  const heading = collection.contentCollection?.label ?? ''
  if (isPending) return <PlaceholderCarousel heading={heading} {...place} />
  if (episodes.length === 0) return null
  return <Carousel heading={heading} items={episodes} renderItem={renderCard} {...place} />
}

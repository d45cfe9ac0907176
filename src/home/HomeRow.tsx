import {memo, type Ref} from 'react'
import {StyleSheet} from 'react-native'
import {DynamicCarousel} from '#/catalogue/carousels/DynamicCarousel'
import {BrazeContentCardsCarousel} from '#/catalogue/contentCards/BrazeContentCardsCarousel'
import {isContentCardCollection} from '#/catalogue/contentCards/contentCards'
import {deviceInfo} from '#/core/deviceInfo'
import {
  COLLECTION_TYPE_ALL_SERIES,
  COLLECTION_TYPE_CONTINUE_LISTENING,
  COLLECTION_TYPE_DYNAMIC_CONTENT,
  COLLECTION_TYPE_FILTER_ALL_SERIES,
  COLLECTION_TYPE_FILTER_CONTINUE_LISTENING,
  COLLECTION_TYPE_FILTER_DYNAMIC_CONTENT,
  COLLECTION_TYPE_FILTER_HERO,
  COLLECTION_TYPE_FILTER_MIXED_CONTENT,
  COLLECTION_TYPE_FILTER_NEW_EPISODES,
  COLLECTION_TYPE_HERO,
  COLLECTION_TYPE_MIXED_CONTENT,
  COLLECTION_TYPE_NEW_EPISODES,
} from '#/data/content/collectionTypes'
import type {Episode, ScreenContentCollection} from '#/data/content/records'
import {useAppSelector} from '#/data/store/hooks'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {AllSeriesButton} from './AllSeriesButton'
import {CollectionCarousel} from './CollectionCarousel'
import {ContinueListening} from './ContinueListening'
import {filterHeroItems, getSystemSpecs, type HomeRowType, shouldRenderAndroidRow, shouldRenderCollection} from './collectionRules'
import {HeroCarousel, type HeroCarouselHandle} from './hero/HeroCarousel'
import {NewEpisodes} from './NewEpisodes'

type HomeRowProps = {
  row: ScreenContentCollection
  /** Index on the screen. */
  rowIndex: number
  /** Whether the rows above it, if any, may be empty. */
  isTop: boolean
  /** The newest episodes of followed shows, from the response for the whole screen. */
  favoriteEpisodes: Episode[]
  /** Whether the "Continue Listening" episodes are still loading. */
  isListPending: boolean
  hero?: Ref<HeroCarouselHandle>
}

/** Exhaustiveness check: does not compile if a row type has no `case`. */
const renderUnknownType = (_type: never) => null

/** One row of the home screen. */
export const HomeRow = memo(function HomeRow({row, rowIndex, isTop, favoriteEpisodes, isListPending, hero}: HomeRowProps) {
  const isPlusUser = useIsEntitled()
  const wordmark = useAppSelector(state => state.wordmark.selectedWordmark)
  const genre = wordmark?.genre || null
  const collection = row.contentCollection
  if (!collection) return null
  if (isContentCardCollection(row)) {
    const {contentCards, height} = row.contentCollection
    const order = row.order ?? 0
    return (
      <BrazeContentCardsCarousel
        contentCards={contentCards}
        height={height}
        order={order}
        // The row above has a bottom margin for a heading, which this row does not have.
        showTopMargin={order > 0 && !isTop}
        topMargin={-15}
        bottomMargin={15}
      />
    )
  }

  const rowProps = {collection: row, rowIndex, containerStyle: styles.row}
  const type = collection.type as HomeRowType // other types are filtered out in `collectionRules.ts`
  switch (type) {
    case COLLECTION_TYPE_HERO:
    case COLLECTION_TYPE_FILTER_HERO:
      return <HeroCarousel ref={hero} items={filterHeroItems(collection.contentCollectionItems?.items, isPlusUser)} rowIndex={rowIndex} />
    case COLLECTION_TYPE_CONTINUE_LISTENING:
      return <ContinueListening {...rowProps} isPending={isListPending} />
    case COLLECTION_TYPE_FILTER_CONTINUE_LISTENING:
      return <ContinueListening {...rowProps} isPending={isListPending} genre={genre} />
    case COLLECTION_TYPE_NEW_EPISODES:
    case COLLECTION_TYPE_FILTER_NEW_EPISODES:
      if (!shouldRenderAndroidRow(getSystemSpecs())) return null
      return <NewEpisodes {...rowProps} items={favoriteEpisodes} genre={type === COLLECTION_TYPE_FILTER_NEW_EPISODES ? genre : null} />
    case COLLECTION_TYPE_MIXED_CONTENT:
    case COLLECTION_TYPE_FILTER_MIXED_CONTENT:
      return <CollectionCarousel {...rowProps} isVisible={shouldRenderCollection(collection.label, isPlusUser, deviceInfo.isAtmosCompatible)} />
    case COLLECTION_TYPE_DYNAMIC_CONTENT:
    case COLLECTION_TYPE_FILTER_DYNAMIC_CONTENT:
      return <DynamicCarousel id={collection.id} heading={collection.label ?? ''} rowIndex={rowIndex} containerStyle={styles.row} />
    case COLLECTION_TYPE_ALL_SERIES:
    case COLLECTION_TYPE_FILTER_ALL_SERIES:
      return <AllSeriesButton selectedWordmark={wordmark} rowIndex={rowIndex} label={collection.label ?? ''} />
    default:
      return renderUnknownType(type)
  }
})

// The minimum height prevents a layout shift when the cards have loaded. Large text needs more.
const styles = StyleSheet.create({row: {minHeight: 296, paddingBottom: 24}})

import {memo, useCallback, useEffect, useMemo, useRef} from 'react'
import {FlatList, StyleSheet, View, type ViewStyle} from 'react-native'
import {deviceInfo} from '#/core/deviceInfo'
import {ANALYTICS_ITEM_SELECTED_VALUES, EVENTS} from '#/data/analytics/events'
import {trackEvents} from '#/data/analytics/track'
import {Filter} from '#/data/content/episodeLists'
import {isEpisodeComplete} from '#/data/content/progress'
import type {ImageAsset, Season} from '#/data/content/records'
import {useAppSelector} from '#/data/store/hooks'
import {colors} from '#/design/tokens/colors'
import {LIST_MARGIN_HORIZONTAL} from '../layout'
import {EpisodeCard, type EpisodeCardProps, type SeriesAnalytics} from './EpisodeCard'
import {getErrorMessage} from './errorMessage'
import {ListFooter} from './ListFooter'
import {ListMessage} from './ListMessage'
import {type EpisodeRow, getOffsets, getRowHeight, isSameRow, type PreparedEpisode, withProgress} from './rows'
import {type EpisodeListOptions, useEpisodeList} from './useEpisodeList'

/** Props that the show page passes to each of its lists. */
export type SharedListProps = {
  seriesID: string
  seriesAnalytics: SeriesAnalytics
  seriesImages?: ImageAsset[] | null
  currentSortFilter: EpisodeListOptions<unknown>['currentSortFilter']
  fontScale: number
  listeningHistoryCloud: EpisodeListOptions<unknown>['listeningHistoryCloud']
  onSeasonPickerPressed: (open: boolean) => void
  /** The tabs are pinned: from then on the list scrolls instead of the page. */
  isScrollViewSticky: boolean
  minimumEpisodeListHeight: number
  /** Each change scrolls the list to the top. */
  toggleScrollTop: boolean
}

type EpisodeListProps<Data> = SharedListProps &
  EpisodeListOptions<Data> & {
    seasons?: readonly Season[]
    /** The number of the episode shown above the list. */
    featuredEpisode?: string | number | null
    fallbackEpisodeImage?: string | null
    episodeCountTrailer?: number | null
    testIdSuffix?: string
  }

/** With more rows, the list gets a fixed height and scrolls. This height is that of the first page, so that "Load More" does not shrink the list. */
const MAX_VISIBLE_ROWS = 20
/** In browsers, `scrollEnabled={false}` also blocks scrolling the page over the list, so `overflowY` is used instead. */
const IS_BROWSER = typeof document !== 'undefined'

export function EpisodeList<Data>({
  seasons = [],
  featuredEpisode,
  fallbackEpisodeImage,
  episodeCountTrailer,
  testIdSuffix = '',
  onSeasonPickerPressed,
  isScrollViewSticky,
  minimumEpisodeListHeight,
  toggleScrollTop,
  seriesAnalytics,
  seriesImages,
  ...options
}: EpisodeListProps<Data>) {
  const {episodeCountFull, episodeCountBonus, isCuratedMix = false, isSerialized = false, hasSeasons = false, selectedSeason, fontScale} = options
  const episodeList = useEpisodeList(options)
  const {episodes, progress, isLoadingEpisodeList: isLoading, currentFilter} = episodeList

  const featured = featuredEpisode ? episodes?.find(({episodeNumber}) => episodeNumber === Number.parseInt(String(featuredEpisode), 10)) : undefined
  const featuredId = featured?.id
  const rows = useMemo(() => episodeList.sortedAndFilteredEpisodes.filter(({id}) => id !== featuredId), [episodeList.sortedAndFilteredEpisodes, featuredId])
  const offsets = useMemo(() => getOffsets(rows), [rows])

  const messages = useAppSelector(state => state.config.error_messages)
  const hasNoFullEpisodes = episodeCountFull === 0
  const hasExtras = (episodeCountBonus ?? 0) > 0 || (episodeCountTrailer ?? 0) > 0
  const {showErrorMessage, errorTitle, errorText} = getErrorMessage(messages, {
    technicalDifficultiesError: episodeList.hasFailed,
    allEpisodesHidden: !isLoading && Boolean(episodes?.length) && episodeList.sortedAndFilteredEpisodes.length === 0,
    emptySeason: !isLoading && episodes?.length === 0 && (episodeCountFull ?? 0) > 1,
    noFullEpisodesYesExtras: hasNoFullEpisodes && hasExtras,
    noFullEpisodesNoExtras: hasNoFullEpisodes && episodeCountBonus === 0 && episodeCountTrailer === 0,
  })

  const list = useRef<FlatList<EpisodeRow>>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of the flag only triggers the scroll
  useEffect(() => list.current?.scrollToOffset({offset: 0, animated: false}), [toggleScrollTop])

  const loadMore = () => {
    void episodeList.fetchMore()
    trackEvents([
      {eventName: EVENTS.SHOW_MORE, props: {episodes_displayed: rows.length, ...seriesAnalytics}},
      {eventName: EVENTS.ITEM_SELECTED, props: {object_label: 'Load More', object_type: ANALYTICS_ITEM_SELECTED_VALUES.BUTTON}},
    ])
  }

  const card = useMemo(
    () => ({isSerialized, fallbackEpisodeImage, fontScale, seriesAnalytics, seriesImages, isCuratedMix, selectedSeason}),
    [isSerialized, fallbackEpisodeImage, fontScale, seriesAnalytics, seriesImages, isCuratedMix, selectedSeason],
  )
  const renderItem = useCallback(({item, index}: {item: EpisodeRow; index: number}) => <Row item={item} index={index} card={card} />, [card])

  // A playlist has only one page, but loading it may have failed.
  const canHaveMore = episodeList.hasFailed || !isCuratedMix
  const canLoadMore = canHaveMore && !isLoading && !episodeList.hasFetchedAllEpisodes && currentFilter !== Filter.FILTER_DOWNLOADS
  const offersSeasons = !isLoading && hasSeasons && seasons.length > 1 && (episodeCountFull ?? 0) > 0
  const footer = (
    <ListFooter isLoading={isLoading} onLoadMore={canLoadMore ? loadMore : undefined} onMoreSeasons={offersSeasons ? onSeasonPickerPressed : undefined} />
  )

  // A short list is as high as its rows, and the page scrolls.
  const height = rows.length > MAX_VISIBLE_ROWS && {height: Math.max(deviceInfo.height, (offsets[MAX_VISIBLE_ROWS] ?? 0) + 40)}
  return (
    <View style={{minHeight: minimumEpisodeListHeight}}>
      {featured && progress && <EpisodeListHeader episode={withProgress(featured, progress)} card={card} />}
      {showErrorMessage && !isLoading && <ListMessage title={errorTitle} text={errorText} />}
      {rows.length > 0 ? (
        <FlatList
          ref={list}
          data={rows}
          renderItem={renderItem}
          keyExtractor={keyOf}
          getItemLayout={(_, index) => ({index, offset: offsets[index] ?? 0, length: (offsets[index + 1] ?? 0) - (offsets[index] ?? 0)})}
          initialNumToRender={3}
          windowSize={3}
          ListFooterComponent={footer}
          scrollEnabled={isScrollViewSticky || IS_BROWSER}
          nestedScrollEnabled
          bounces={false}
          showsVerticalScrollIndicator={false}
          style={[styles.list, height, IS_BROWSER && !isScrollViewSticky && styles.still]}
          testID={`episodes-flatlist-${testIdSuffix}`}
        />
      ) : (
        footer
      )}
    </View>
  )
}

const keyOf = ({id}: EpisodeRow) => id

type Card = Omit<EpisodeCardProps, 'item' | 'index' | 'episodeNum' | 'isComplete'>
type RowProps = {item: EpisodeRow; index: number; card: Card}

const getCardProps = (item: PreparedEpisode) => ({item, episodeNum: item.episodeNumber, isComplete: isEpisodeComplete({episode: item})})

/** Memoized to re-render only when its own episode changes, as the progress updates every few seconds during playback. */
const Row = memo(
  ({item, index, card}: RowProps) => (
    <View style={{height: getRowHeight(item)}}>
      <EpisodeCard {...card} {...getCardProps(item)} index={index} />
    </View>
  ),
  (before, after) => before.index === after.index && before.card === after.card && isSameRow(before.item, after.item),
)

const EpisodeListHeader = ({episode, card}: {episode: PreparedEpisode; card: Card}) => (
  <View style={styles.featured} testID="featured-episode">
    <EpisodeCard {...card} {...getCardProps(episode)} index={0} />
  </View>
)

const styles = StyleSheet.create({
  list: {flexGrow: 0, marginHorizontal: LIST_MARGIN_HORIZONTAL},
  still: {overflowY: 'hidden'} as ViewStyle,
  featured: {maxWidth: '90%', minHeight: 21, marginHorizontal: LIST_MARGIN_HORIZONTAL, borderBottomWidth: 1, borderBottomColor: colors.Divider},
})

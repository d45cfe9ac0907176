import {type RefObject, useEffect, useMemo, useState} from 'react'
import {StyleSheet, useWindowDimensions, View, type ViewStyle} from 'react-native'
import Animated from 'react-native-reanimated'
import {BottomTabBlurUnderlay} from '#/catalogue/BottomTabBlurUnderlay'
import {CannotLoad} from '#/catalogue/CannotLoad'
import {BrazeContentCardsCarousel} from '#/catalogue/contentCards/BrazeContentCardsCarousel'
import {CONTENT_CARD_PLACEMENT} from '#/catalogue/contentCards/contentCards'
import {useBrazeContentCardRow} from '#/catalogue/contentCards/useBrazeContentCardRow'
import {OffsetFooter} from '#/catalogue/OffsetFooter'
import {useFontScale} from '#/core/hooks/useFontScale'
import {SHOW_INFO_MODAL_KEY} from '#/core/names/modalKeys'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {getImageUrlByWidth, IMAGE_STANDARD_SIZES} from '#/data/content/artwork'
import {getInitialSortFilter, type SortSettings} from '#/data/content/episodeLists'
import {getHasSeasons} from '#/data/content/media'
import {removeModal, setModal} from '#/data/modal/modal'
import type {ShowRouteParams} from '#/data/screens'
import {SCREEN_SHOW, TAB_CURATED_MIXES, TAB_EPISODES, TAB_EXTRAS} from '#/data/screens'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {selectSort} from '#/data/store/slices/sort'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {colors} from '#/design/tokens/colors'
import {MAX_FONT_SCALE} from '#/design/tokens/fonts'
import {getHeaderIconsMarginTop} from '#/design/widgets/headerMargin'
import {BOTTOMNAV_HEIGHT} from '#/navigation/layoutHeights'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {phone} from '#/platform/phone/phone'
import {AnimatedSeriesImage} from './AnimatedSeriesImage'
import {ContinueListeningUpNext} from './ContinueListeningUpNext'
import {ExtrasView} from './ExtrasView'
import {AllEpisodesList} from './episodes/AllEpisodesList'
import {CuratedMixEpisodeList} from './episodes/CuratedMixEpisodeList'
import {SeasonsEpisodeList} from './episodes/SeasonsEpisodeList'
import {LateSpinner} from './LateSpinner'
import {SCROLL_VIEW_TOP_OFFSET, ZINDEX_OVERRIDE} from './layout'
import {SeasonPickerList} from './SeasonPicker'
import {ShowHeader} from './ShowHeader'
import {ShowInfo} from './ShowInfo'
import {ShowTabs} from './ShowTabs'
import {SORT_EPISODE_PICKER_KEY, SortEpisodePicker} from './SortEpisodePicker'
import {getHeaderInset, getMinimumListHeight, isSerialized as isSeriesSerialized, showsPicker} from './showState'
import {setPersistentSortSettings} from './sortSettings'
import {TopSection} from './TopSection'
import {useShowAnalytics} from './useShowAnalytics'
import {useShowChoices} from './useShowChoices'
import {useShowScroll} from './useShowScroll'

const CARDS_INSET = 5

type ShowPageProps = {
  /** Undefined until it has been looked up by the show's slug. */
  seriesID?: string
  params: ShowRouteParams
  /** Set if looking up the slug has failed. */
  retrySlug?: () => unknown
  hasReportedLoad: RefObject<boolean>
  onNotFound: () => void
}

const tabEvents: Record<number, typeof EVENTS.SHOW_EPISODES | typeof EVENTS.SHOW_CURATEDMIX | typeof EVENTS.SHOW_EXTRAS> = {
  [TAB_EPISODES]: EVENTS.SHOW_EPISODES,
  [TAB_CURATED_MIXES]: EVENTS.SHOW_CURATEDMIX,
  [TAB_EXTRAS]: EVENTS.SHOW_EXTRAS,
}

export function ShowPage({seriesID, params, retrySlug, hasReportedLoad, onNotFound}: ShowPageProps) {
  const dispatch = useAppDispatch()
  const {goBack} = useBrimolaNavigation()
  // The height of a row depends on the text size, which is limited to this scale.
  const fontScale = Math.min(useFontScale(), MAX_FONT_SCALE)

  const show = useShowChoices({seriesID, params})
  const {series, isLoaded, selectedSeason, curatedMixes, selectedCuratedMix, tab, extrasEpisodes} = show
  const retry = retrySlug ?? show.retry
  const hasSeasons = getHasSeasons(series)
  const isSerialized = isSeriesSerialized(series)
  const sortSettings = useAppSelector(selectSort)
  const currentSortFilter = useMemo(() => getInitialSortFilter(seriesID ?? '', sortSettings, isSerialized), [seriesID, sortSettings, isSerialized])
  useEffect(() => {
    if (isLoaded && !series?.id) onNotFound()
  }, [isLoaded, series, onNotFound])

  // ---- Page and lists

  const {width} = useWindowDimensions()
  const headerInset = getHeaderInset(getHeaderIconsMarginTop())
  const scroll = useShowScroll(headerInset)
  const hasPicker = showsPicker({tab, series, selectedSeason})
  const minimumEpisodeListHeight = getMinimumListHeight({pageHeight: scroll.pageHeight, headerInset, hasPicker})

  // Passed to every row, so memoize by value: `series` is a new object after each response.
  const {genreKeywords, title, episodeCountFull} = series ?? {}
  const seriesAnalytics = useMemo(
    () => ({show_types: genreKeywords, series_title: title, episodes_available: episodeCountFull, screen_name: SCREEN_SHOW}),
    [genreKeywords, title, episodeCountFull],
  )
  const promotion = useBrazeContentCardRow({screen: CONTENT_CARD_PLACEMENT.SERIES, showId: seriesID}, {skip: !seriesID})
  const [hasContinueCard, setHasContinueCard] = useState<boolean>()
  useShowAnalytics({series, selectedSeason, seriesAnalytics, tabLabel: show.tabs[show.chosenTab]?.label, hasContinueCard, hasReportedLoad})

  const fallbackSeriesImage = useMemo(() => getImageUrlByWidth({images: series?.images, width: IMAGE_STANDARD_SIZES.SMALL}), [series])
  const [isSeasonPickerOpen, setSeasonPickerOpen] = useState(false)
  const [isMixPickerOpen, setMixPickerOpen] = useState(false)

  // ---- Event handlers

  const showFacts = {screen_name: SCREEN_SHOW, series_title: series?.title, show_types: series?.genreKeywords}

  const changeTab = (index: number) => {
    trackEvent(tabEvents[index], index === TAB_EPISODES ? {...showFacts, season_title: selectedSeason?.title} : showFacts)
    if (index === TAB_EPISODES) show.hideNewExtrasDot()
    scroll.scrollToPin()
  }
  const changeSort = (choice: SortSettings) => {
    void dispatch(setPersistentSortSettings(choice))
    scroll.scrollToPin()
  }
  const openSortPicker = () => {
    const render = () => <SortEpisodePicker selected={currentSortFilter} onChange={changeSort} />
    dispatch(setModal(SORT_EPISODE_PICKER_KEY, {render}))
  }
  const openInfo = () => {
    const render = () => <ShowInfo series={series} onClose={() => dispatch(removeModal(SHOW_INFO_MODAL_KEY))} />
    dispatch(setModal(SHOW_INFO_MODAL_KEY, {render}))
    trackEvent(EVENTS.SHOW_INFO, showFacts)
  }

  // ---- The content of each tab

  const listProps = {
    seriesID: seriesID ?? '',
    fallbackSeriesImage,
    seriesAnalytics,
    seriesImages: series?.images,
    currentSortFilter,
    fontScale,
    listeningHistoryCloud: show.listeningHistoryCloud,
    isScrollViewSticky: scroll.isPinned,
    minimumEpisodeListHeight,
    toggleScrollTop: scroll.toggleScrollTop,
  }
  const renderTab = () => {
    if (tab === TAB_EXTRAS && show.retryExtras) return <CannotLoad onRetry={show.retryExtras} />
    if (tab === TAB_EXTRAS) return <ExtrasView {...listProps} extrasEpisodes={extrasEpisodes} hasFetchedExtras={show.hasFetchedExtras} />
    if (tab === TAB_CURATED_MIXES)
      return <CuratedMixEpisodeList {...listProps} selectedCuratedMix={selectedCuratedMix} onSeasonPickerPressed={setMixPickerOpen} />
    const List = hasSeasons && selectedSeason ? SeasonsEpisodeList : AllEpisodesList
    return (
      <List
        {...listProps}
        seasons={series?.seasons?.items ?? []}
        featuredEpisode={series?.featuredEpisode}
        isSerialized={isSerialized}
        hasSeasons={hasSeasons}
        selectedSeason={selectedSeason}
        episodeCountFull={series?.episodeCountFull}
        episodeCountBonus={series?.episodeCountBonus}
        episodeCountTrailer={series?.episodeCountTrailer}
        onSeasonPickerPressed={setSeasonPickerOpen}
      />
    )
  }
  const picker = {
    showAnalytics: seriesAnalytics,
    fallbackImage: fallbackSeriesImage,
    ...(tab === TAB_CURATED_MIXES
      ? {items: curatedMixes, selectedItem: selectedCuratedMix, onSeasonPickerPressed: setMixPickerOpen, isCuratedMix: true}
      : {items: series?.seasons?.items, selectedItem: selectedSeason, onSeasonPickerPressed: setSeasonPickerOpen}),
  }

  return (
    <View style={styles.screen}>
      <ShowHeader series={series} isPinned={scroll.isPinned} onBack={goBack} onInfo={openInfo} scrollToTop={scroll.scrollToTop} />
      <AnimatedSeriesImage
        series={series}
        width={width}
        backgroundTranslateY={scroll.artworkShift}
        adjustTransitionHeight={!scroll.isPinned && !hasContinueCard && promotion.cards.length === 0}
      />
      <Animated.ScrollView
        ref={scroll.page}
        onLayout={scroll.onPageLayout}
        onScroll={scroll.onScroll}
        scrollEventThrottle={16}
        stickyHeaderIndices={[1]}
        bounces={false}
        showsVerticalScrollIndicator={false}
        style={styles.page}
        contentContainerStyle={styles.content}
        testID="show-page"
      >
        <View style={styles.head} onLayout={scroll.onHeadLayout}>
          <TopSection series={series} height={width - SCROLL_VIEW_TOP_OFFSET} opacity={scroll.titleOpacity} />
          {isLoaded && (
            <BrazeContentCardsCarousel
              contentCards={promotion.cards}
              height={promotion.height + 2 * CARDS_INSET}
              order={1}
              showBottomMargin={false}
              verticalInset={CARDS_INSET}
              backgroundColor={colors.Holly}
              zIndex={ZINDEX_OVERRIDE}
            />
          )}
          <ContinueListeningUpNext
            isShown={isLoaded || params.defaultTabIndex === TAB_EXTRAS}
            episodeFoundCallback={setHasContinueCard}
            hasSeasons={hasSeasons}
            seriesID={seriesID}
            opacity={scroll.titleOpacity}
            zIndex={ZINDEX_OVERRIDE}
          />
        </View>
        <View>
          {series && (
            <ShowTabs
              tabs={{
                tabs: show.tabs,
                tabIndex: tab,
                setTabIndex: show.selectTab,
                callback: changeTab,
                showNewExtrasDot: show.showNewExtrasDot,
                sortButtonEnabled: series.episodeCountFull !== 0,
                sortButtonOnPress: openSortPicker,
              }}
              picker={hasPicker && picker}
              headerInset={headerInset}
              approach={scroll.approach}
            />
          )}
        </View>
        <View style={series ? styles.list : styles.placeholder}>
          {series && renderTab()}
          {!isLoaded && (retry ? <CannotLoad onRetry={retry} /> : <LateSpinner />)}
        </View>
      </Animated.ScrollView>
      <OffsetFooter />
      <BottomTabBlurUnderlay />
      {phone.os === 'android' && !scroll.isPinned && (
        <View accessible accessibilityRole={AccessibilityRole.IMAGE} accessibilityLabel="scroll the screen down for more episodes" style={styles.scrollHint} />
      )}
      <SeasonPickerList
        items={series?.seasons?.items}
        selectedItem={selectedSeason}
        onChange={({id}) => {
          show.selectSeason(id)
          scroll.scrollToPin()
        }}
        showPicker={isSeasonPickerOpen}
        setShowPicker={setSeasonPickerOpen}
        showAnalytics={seriesAnalytics}
      />
      <SeasonPickerList
        items={curatedMixes}
        selectedItem={selectedCuratedMix}
        onChange={({id}) => {
          show.selectCuratedMix(id)
          scroll.scrollToPin()
        }}
        showPicker={isMixPickerOpen}
        setShowPicker={setMixPickerOpen}
        showAnalytics={seriesAnalytics}
        isCuratedMix
      />
    </View>
  )
}

const styles = StyleSheet.create({
  screen: {flex: 1, backgroundColor: colors.PrimaryBackground},
  // Disables the browser's scroll anchoring, which would move the tabs when a list changes its height.
  page: {flex: 1, marginTop: SCROLL_VIEW_TOP_OFFSET, ...({overflowAnchor: 'none'} as ViewStyle)},
  content: {minHeight: '100%'},
  list: {flexGrow: 1, backgroundColor: colors.PrimaryBackground},
  placeholder: {flexGrow: 1, justifyContent: 'center'},
  head: {zIndex: ZINDEX_OVERRIDE},
  scrollHint: {position: 'absolute', right: 4, bottom: BOTTOMNAV_HEIGHT, width: 20, height: 20},
})

import {useNavigation} from '@react-navigation/native'
import {type RefObject, useEffect, useMemo, useState} from 'react'
import {StyleSheet, useWindowDimensions, View} from 'react-native'
import Animated from 'react-native-reanimated'
import {EVENTS} from '#/core/analytics/events'
import {trackEvent} from '#/core/analytics/track'
import {getFontScale} from '#/core/deviceInfo'
import {useCloudinaryID} from '#/core/hooks/useCloudinaryID'
import {removeModal, setModal} from '#/core/modal/modal'
import {SHOW_INFO_MODAL_KEY} from '#/core/names/modalKeys'
import {SCREEN_SHOW} from '#/core/names/routes'
import {getImageUrlByWidth, IMAGE_STANDARD_SIZES} from '#/data/content/artwork'
import {getInitialSortFilter, type SortSettings} from '#/data/content/episodeLists'
import {getHasSeasons} from '#/data/content/media'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {MODAL_PRIORITY} from '#/data/store/slices/modal'
import {selectSort} from '#/data/store/slices/sort'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {BottomTabBlurUnderlay} from '#/design/catalogue/BottomTabBlurUnderlay'
import {OffsetFooter} from '#/design/catalogue/OffsetFooter'
import {colors} from '#/design/tokens/colors'
import {getHeaderIconsMarginTop} from '#/design/widgets/headerMargin'
import {phone} from '#/platform/phone/phone'
import {TAB_CURATED_MIXES, TAB_EPISODES, TAB_EXTRAS} from '#/shell/links/table'
import {BOTTOMNAV_AND_MINIPLAYER_HEIGHT, BOTTOMNAV_HEIGHT} from '#/shell/navigation/layoutHeights'
import {useBrimolaNavigation} from '#/shell/navigation/useBrimolaNavigation'
import {AnimatedSeriesImage} from './AnimatedSeriesImage'
import {ContinueListeningUpNext} from './ContinueListeningUpNext'
import {ExtrasView} from './ExtrasView'
import {AllEpisodesList} from './episodes/AllEpisodesList'
import {CuratedMixEpisodeList} from './episodes/CuratedMixEpisodeList'
import {useListeningHistoryCloud} from './episodes/progress'
import {SeasonsEpisodeList} from './episodes/SeasonsEpisodeList'
import {SCROLL_VIEW_TOP_OFFSET, ZINDEX_OVERRIDE} from './layout'
import {SeasonPickerList} from './SeasonPicker'
import {ShowHeader} from './ShowHeader'
import {ShowInfo} from './ShowInfo'
import {ShowTabs} from './ShowTabs'
import {SORT_EPISODE_PICKER_KEY, SortEpisodePicker} from './SortEpisodePicker'
import {
  chooseCuratedMix,
  chooseSeason,
  getCuratedMixes,
  getHeaderInset,
  getMinimumListHeight,
  getShownTab,
  getTabs,
  isSerialized as isSeriesSerialized,
  type ShowRouteParams,
  showsPicker,
} from './showState'
import {setPersistentSortSettings} from './sortSettings'
import {TopSection} from './TopSection'
import {useExtras, useShowRecord} from './useShow'
import {useShowAnalytics} from './useShowAnalytics'
import {useShowScroll} from './useShowScroll'

type ShowPageProps = {
  /** Missing until the show's slug has been looked up. */
  seriesID?: string
  params: ShowRouteParams
  hasSlugFailed: boolean
  hasReportedLoad: RefObject<boolean>
  onNotFound: () => void
}

const tabEvents: Record<number, typeof EVENTS.SHOW_EPISODES | typeof EVENTS.SHOW_CURATEDMIX | typeof EVENTS.SHOW_EXTRAS> = {
  [TAB_EPISODES]: EVENTS.SHOW_EPISODES,
  [TAB_CURATED_MIXES]: EVENTS.SHOW_CURATEDMIX,
  [TAB_EXTRAS]: EVENTS.SHOW_EXTRAS,
}

export function ShowPage({seriesID, params, hasSlugFailed, hasReportedLoad, onNotFound}: ShowPageProps) {
  const dispatch = useAppDispatch()
  const {goBack} = useBrimolaNavigation()
  const navigation = useNavigation()
  const cloudinaryID = useCloudinaryID()
  const fontScale = useFontScale()

  // ---- The show, and what of it is chosen

  // The route carries the chosen season, and one that came without a season changes nothing.
  const [seasonID, setSeasonID] = useState(params.selectedSeason)
  if (params.selectedSeason && params.selectedSeason !== seasonID) setSeasonID(params.selectedSeason)

  const record = useShowRecord({seriesID, selectedSeason: seasonID})
  const {series, isLoaded} = record
  const hasFailed = record.hasFailed || hasSlugFailed
  const {extrasEpisodes, hasFetchedExtras, showNewExtrasDot, hideNewExtrasDot} = useExtras(seriesID)
  const {listeningHistoryCloud, fetchListeningHistory} = useListeningHistoryCloud({seriesID})
  useEffect(() => void fetchListeningHistory(), [fetchListeningHistory])
  useEffect(() => {
    if (isLoaded && !series?.id) onNotFound()
  }, [isLoaded, series, onNotFound])

  const selectedSeason = chooseSeason({series, seasonID})
  const selectSeason = (id: string) => navigation.setParams({selectedSeason: id} as never)
  useEffect(() => {
    if (selectedSeason && selectedSeason.id !== params.selectedSeason) navigation.setParams({selectedSeason: selectedSeason.id} as never)
  }, [selectedSeason, params.selectedSeason, navigation])

  const curatedMixes = useMemo(() => getCuratedMixes(series), [series])
  const [mixID, setMixID] = useState(params.curatedMixId)
  const selectedCuratedMix = chooseCuratedMix(curatedMixes, mixID)

  const [pressed, setPressed] = useState<{tab: number; insteadOf?: number}>()
  const pressedTab = pressed?.insteadOf === params.defaultTabIndex ? pressed?.tab : undefined
  const tab = getShownTab({pressedTab, defaultTabIndex: params.defaultTabIndex, hasFetchedExtras, series, extrasEpisodes})
  const tabs = getTabs({series, extrasEpisodes})

  const isSerialized = isSeriesSerialized(series)
  const hasSeasons = getHasSeasons(series)
  const sortSettings = useAppSelector(selectSort)
  const currentSortFilter = useMemo(() => getInitialSortFilter(seriesID ?? '', sortSettings, isSerialized), [seriesID, sortSettings, isSerialized])

  // ---- The page and its lists

  const {width, height: windowHeight} = useWindowDimensions()
  const headerInset = getHeaderInset(getHeaderIconsMarginTop())
  const scroll = useShowScroll(headerInset)
  const hasMiniPlayer = useAppSelector(state => Boolean(state.audioPlayer.currentEpisode))
  const hasPicker = showsPicker({tab, series, selectedSeason, hasFailed})
  const minimumEpisodeListHeight = getMinimumListHeight({
    windowHeight,
    headerInset,
    hasPicker,
    bottomHeight: hasMiniPlayer ? BOTTOMNAV_AND_MINIPLAYER_HEIGHT : BOTTOMNAV_HEIGHT,
  })

  const seriesAnalytics = useMemo(
    () => ({show_types: series?.genreKeywords, series_title: series?.title, episodes_available: series?.episodeCountFull, screen_name: SCREEN_SHOW}),
    [series],
  )
  const [hasContinueCard, setHasContinueCard] = useState<boolean>()
  useShowAnalytics({series, selectedSeason, seriesAnalytics, tabLabel: tabs[tab]?.label, hasContinueCard, hasReportedLoad})

  const fallbackSeriesImage = useMemo(
    () => getImageUrlByWidth({images: series?.images, width: IMAGE_STANDARD_SIZES.SMALL, cloudinaryID}),
    [series, cloudinaryID],
  )
  const [isSeasonListOpen, setSeasonListOpen] = useState(false)
  const [isMixListOpen, setMixListOpen] = useState(false)

  // ---- What the listener does

  const showFacts = {screen_name: SCREEN_SHOW, series_title: series?.title, show_types: series?.genreKeywords}

  const changeTab = (index: number) => {
    trackEvent(tabEvents[index], index === TAB_EPISODES ? {...showFacts, season_title: selectedSeason?.title} : showFacts)
    if (index === TAB_EPISODES) hideNewExtrasDot()
    scroll.scrollToPin()
  }
  const changeSort = (choice: SortSettings) => {
    void dispatch(setPersistentSortSettings(choice))
    scroll.scrollToPin()
  }
  const openSortPicker = () => {
    const render = () => <SortEpisodePicker selected={currentSortFilter} onChange={changeSort} />
    dispatch(setModal(SORT_EPISODE_PICKER_KEY, {priority: MODAL_PRIORITY.NORMAL, render}))
  }
  const openInfo = () => {
    const render = () => <ShowInfo series={series} onClose={() => dispatch(removeModal(SHOW_INFO_MODAL_KEY))} />
    dispatch(setModal(SHOW_INFO_MODAL_KEY, {priority: MODAL_PRIORITY.NORMAL, render}))
    trackEvent(EVENTS.SHOW_INFO, showFacts)
  }
  const leave = () => {
    params.setShowOverflowMenu?.(true)
    goBack()
  }

  // ---- The content of each tab

  const place = {
    seriesID: seriesID ?? '',
    fallbackSeriesImage,
    seriesAnalytics,
    seriesImages: series?.images,
    currentSortFilter,
    fontScale,
    technicalDifficultiesError: hasFailed,
    isScrollViewSticky: scroll.isPinned,
    minimumEpisodeListHeight,
    toggleScrollTop: scroll.toggleScrollTop,
  }
  const drawTab = () => {
    if (tab === TAB_EXTRAS) {
      return (
        <ExtrasView
          seriesID={seriesID}
          extrasEpisodes={extrasEpisodes}
          fallbackSeriesImage={fallbackSeriesImage}
          listeningHistoryCloud={listeningHistoryCloud}
          hasFetchedExtras={hasFetchedExtras}
          fontScale={fontScale}
          seriesAnalytics={seriesAnalytics}
          seriesImages={series?.images}
          minimumEpisodeListHeight={minimumEpisodeListHeight}
        />
      )
    }
    if (tab === TAB_CURATED_MIXES) return <CuratedMixEpisodeList {...place} selectedCuratedMix={selectedCuratedMix} onSeasonPickerPressed={setMixListOpen} />
    const List = hasSeasons && selectedSeason ? SeasonsEpisodeList : AllEpisodesList
    return (
      <List
        {...place}
        seasons={series?.seasons?.items ?? []}
        featuredEpisode={series?.featuredEpisode}
        isSerialized={isSerialized}
        hasSeasons={hasSeasons}
        selectedSeason={selectedSeason}
        episodeCountFull={series?.episodeCountFull}
        episodeCountBonus={series?.episodeCountBonus}
        episodeCountTrailer={series?.episodeCountTrailer}
        onSeasonPickerPressed={setSeasonListOpen}
      />
    )
  }
  const picker = {
    showAnalytics: seriesAnalytics,
    fallbackImage: fallbackSeriesImage,
    ...(tab === TAB_CURATED_MIXES
      ? {items: curatedMixes, selectedItem: selectedCuratedMix, onSeasonPickerPressed: setMixListOpen, isCuratedMix: true}
      : {items: series?.seasons?.items, selectedItem: selectedSeason, onSeasonPickerPressed: setSeasonListOpen}),
  }

  return (
    <View style={styles.screen}>
      <AnimatedSeriesImage
        series={series}
        width={width}
        backgroundTranslateY={scroll.artworkShift}
        adjustTransitionHeight={!scroll.isPinned && !hasContinueCard}
      />
      <Animated.ScrollView
        ref={scroll.page}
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
          {(isLoaded || params.defaultTabIndex === TAB_EXTRAS) && (
            <ContinueListeningUpNext
              episodeFoundCallback={setHasContinueCard}
              hasSeasons={hasSeasons}
              seriesID={seriesID}
              opacity={scroll.titleOpacity}
              zIndex={ZINDEX_OVERRIDE}
            />
          )}
        </View>
        <View>
          {series && (
            <ShowTabs
              tabs={{
                tabs,
                tabIndex: tab,
                setTabIndex: index => setPressed({tab: index, insteadOf: params.defaultTabIndex}),
                callback: changeTab,
                showNewExtrasDot,
                sortButtonEnabled: !hasFailed && series.episodeCountFull !== 0,
                sortButtonOnPress: openSortPicker,
              }}
              picker={hasPicker && picker}
              headerInset={headerInset}
              approach={scroll.approach}
            />
          )}
        </View>
        <View>{series && drawTab()}</View>
      </Animated.ScrollView>
      <OffsetFooter />
      <BottomTabBlurUnderlay />
      <ShowHeader series={series} isPinned={scroll.isPinned} onBack={leave} onInfo={openInfo} scrollToTop={scroll.scrollToTop} />
      {phone.os === 'android' && !scroll.isPinned && (
        <View accessible accessibilityRole={AccessibilityRole.IMAGE} accessibilityLabel="scroll the screen down for more episodes" style={styles.scrollHint} />
      )}
      <SeasonPickerList
        items={series?.seasons?.items}
        selectedItem={selectedSeason}
        onChange={({id}) => {
          selectSeason(id)
          scroll.scrollToPin()
        }}
        showPicker={isSeasonListOpen}
        setShowPicker={setSeasonListOpen}
        showAnalytics={seriesAnalytics}
      />
      <SeasonPickerList
        items={curatedMixes}
        selectedItem={selectedCuratedMix}
        onChange={({id}) => {
          setMixID(id)
          scroll.scrollToPin()
        }}
        showPicker={isMixListOpen}
        setShowPicker={setMixListOpen}
        showAnalytics={seriesAnalytics}
        isCuratedMix
      />
    </View>
  )
}

/** iOS applies another text size while the application runs. */
function useFontScale(): number {
  const [fontScale, setFontScale] = useState(getFontScale)
  useEffect(() => {
    if (phone.os === 'ios') return phone.onAppState(state => state === 'active' && setFontScale(getFontScale()))
  }, [])
  return fontScale
}

const styles = StyleSheet.create({
  screen: {flex: 1, backgroundColor: colors.PrimaryBackground},
  page: {flex: 1, marginTop: SCROLL_VIEW_TOP_OFFSET},
  content: {minHeight: '100%'},
  head: {zIndex: ZINDEX_OVERRIDE},
  scrollHint: {position: 'absolute', right: 4, bottom: BOTTOMNAV_HEIGHT, width: 20, height: 20},
})

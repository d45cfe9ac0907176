import {useCallback, useEffect, useMemo, useRef, useState} from 'react'
import {FlatList, StyleSheet, TouchableOpacity, View} from 'react-native'
import {BottomTabBlurUnderlay} from '#/catalogue/BottomTabBlurUnderlay'
import {CannotLoad} from '#/catalogue/CannotLoad'
import {OffsetFooter} from '#/catalogue/OffsetFooter'
import {FullscreenPicker} from '#/catalogue/pickers/FullscreenPicker'
import {SortButton} from '#/catalogue/pickers/SortButton'
import {SeriesTile, useTileGrid} from '#/catalogue/SeriesTile'
import {deviceInfo} from '#/core/deviceInfo'
import {isAutomation} from '#/core/env'
import {LANGUAGE_SELECTION_MODAL_KEY, SORT_MENU_MODAL_KEY} from '#/core/names/modalKeys'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {SORT} from '#/data/content/episodeLists'
import {removeModal, setModal} from '#/data/modal/modal'
import {SCREEN_BROWSE} from '#/data/screens'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {selectSort} from '#/data/store/slices/sort'
import {useWrittenValue} from '#/design/accessibility/useWrittenValue'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Down} from '#/design/icons/app/Down'
import {Loader} from '#/design/primitives/Loader'
import {Spinner} from '#/design/primitives/Spinner'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {backButton, HeaderIcons} from '#/design/widgets/HeaderIcons'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {setPersistentSortSettings} from '#/shows/sortSettings'
import {
  BROWSE,
  type BrowseSelection,
  getFirstSelection,
  getLanguageLabel,
  getLanguageOptions,
  getLocaleLanguages,
  LANGUAGE,
  type Listed,
  sortGroup,
} from './browseQuery'
import {NoShows} from './NoShows'
import {useBrowse} from './useBrowse'

const MARGIN = 20
const KIDS_GENRE = 'kids-family'
const screen = {screen_name: 'All Shows'}

const keyExtractor = (series: Listed, index: number) => series?.id ?? `place-${index}`

/** All shows as a grid of artwork. */
export function BrowseScreen() {
  useCurrentScreen(SCREEN_BROWSE)
  const dispatch = useAppDispatch()
  const {goBack} = useBrimolaNavigation()
  const isForKids = useAppSelector(state => state.wordmark.selectedWordmark?.genre === KIDS_GENRE)
  const configuredLanguages = useAppSelector(state => state.config.filter_languages)
  const languages = useMemo(() => getLanguageOptions(configuredLanguages), [configuredLanguages])

  const stored = useAppSelector(selectSort)
  const [selection, setSelection] = useState(() => getFirstSelection(stored, deviceInfo.locale))
  const {shows, hasFailed, isPartial, refetch} = useBrowse(selection)
  const grid = useRef<FlatList<Listed>>(null)
  useEffect(() => {
    void dispatch(setPersistentSortSettings(selection))
    // Shows that have loaded already are re-sorted in place, so start at the top again.
    grid.current?.scrollToOffset({offset: 0, animated: false})
  }, [dispatch, selection])

  const language = getLanguageLabel(selection[BROWSE][LANGUAGE], languages)
  const visibleText = useWrittenValue(language)

  // ---- Filters and sort order

  const closeLanguages = () => dispatch(removeModal(LANGUAGE_SELECTION_MODAL_KEY))
  const chooseLanguages = (codes: string[]) => {
    setSelection(({browse}) => ({[BROWSE]: {...browse, [LANGUAGE]: codes}}))
    closeLanguages()
  }
  const applyLanguages = ({browse}: BrowseSelection) => {
    const codes = [...browse[LANGUAGE]].sort()
    chooseLanguages(codes)
    trackEvent(EVENTS.CONTENT_FILTER_SORT_SELECTED, {...screen, language_filter: codes.join(',') || 'All'})
  }
  const reset = () => {
    chooseLanguages(getLocaleLanguages(deviceInfo.locale))
    trackEvent(EVENTS.CONTENT_ITEM_SELECTED, {...screen, feature: 'Reset All Filters'})
  }
  const changeSort = (chosen: BrowseSelection) => {
    setSelection(chosen)
    trackEvent(EVENTS.CONTENT_SORT_SELECTED, {...screen, sort_type: chosen[BROWSE][SORT]})
  }

  const openLanguages = () => {
    const render = () => (
      <FullscreenPicker
        headerText=""
        selection={selection}
        checkBoxGroup={[{label: LANGUAGE, options: languages}]}
        onSubmit={chosen => applyLanguages(chosen as BrowseSelection)}
        onReset={reset}
        onClose={closeLanguages}
      />
    )
    dispatch(setModal(LANGUAGE_SELECTION_MODAL_KEY, {render}))
  }
  const openSort = () => {
    const render = () => (
      <FullscreenPicker
        headerText=""
        selection={selection}
        buttonGroup={[sortGroup]}
        onChange={chosen => changeSort(chosen as BrowseSelection)}
        onClose={() => dispatch(removeModal(SORT_MENU_MODAL_KEY))}
      />
    )
    dispatch(setModal(SORT_MENU_MODAL_KEY, {render}))
  }

  // ---- The grid

  const {tileStyle, list} = useTileGrid()
  const renderTile = useCallback(
    ({item, index}: {item: Listed; index: number}) => <SeriesTile seriesID={item?.id} series={item} itemIndex={index} placeHolder={!item} style={tileStyle} />,
    [tileStyle],
  )

  const renderBody = () => {
    if (!shows) return hasFailed ? <CannotLoad onRetry={refetch} /> : <Loader />
    if (shows.length === 0) return <NoShows onReset={reset} />
    return (
      <FlatList
        ref={grid}
        data={shows}
        renderItem={renderTile}
        keyExtractor={keyExtractor}
        {...list}
        initialNumToRender={7}
        maxToRenderPerBatch={7}
        windowSize={2}
        ListFooterComponent={
          <>
            {hasFailed ? <CannotLoad onRetry={refetch} /> : isPartial && <Spinner spinnerStyle={styles.rest} />}
            <OffsetFooter />
          </>
        }
        contentContainerStyle={styles.content}
        testID="all-series-grid"
      />
    )
  }
  return (
    <View style={styles.screen}>
      <HeaderIcons
        leftIcons={[backButton(goBack, 'all-series-go-back')]}
        centerComponent={
          <Text textStyle="heading16White" numberOfLines={1} accessibilityRole={AccessibilityRole.HEADER} testID="all-series-title">
            {isForKids ? 'All Kids & Family' : 'All Podcasts'}
          </Text>
        }
        containerStyle={styles.header}
        leftIconContainerStyle={styles.back}
        centerContainerStyle={styles.title}
      />
      <View style={styles.filters} testID="sort-filter-container">
        <TouchableOpacity
          {...visibleText.control}
          onPress={openLanguages}
          accessible={!isAutomation}
          accessibilityLabel="Language picker dropdown"
          accessibilityHint="Open the Language picker modal."
          accessibilityRole={AccessibilityRole.BUTTON}
          style={styles.languages}
          testID="all-series-filter-button"
        >
          <Text {...visibleText.text} textStyle="condensed14" numberOfLines={1} testID="selected-language">
            {language}
          </Text>
          <View style={styles.arrow}>
            <Down />
          </View>
        </TouchableOpacity>
        <SortButton onPress={openSort} testID="all-series-sort-button" />
      </View>
      <View style={styles.body}>{renderBody()}</View>
      <BottomTabBlurUnderlay />
    </View>
  )
}

const styles = StyleSheet.create({
  screen: {flex: 1, backgroundColor: colors.PrimaryBackground},
  header: {alignItems: 'center'},
  back: {flex: 0, minWidth: 40},
  // The margin is as wide as the back button, which centres the title on the screen.
  title: {flex: 1, marginRight: 52},
  filters: {flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', paddingHorizontal: MARGIN, paddingTop: 8},
  languages: {flexDirection: 'row', alignItems: 'center', paddingVertical: 8},
  arrow: {width: 16, height: 16, marginLeft: 6},
  body: {flex: 1},
  rest: {flexGrow: 0, flexBasis: 60},
  content: {paddingHorizontal: MARGIN, paddingTop: MARGIN},
})

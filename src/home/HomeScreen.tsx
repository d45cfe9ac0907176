import {useCallback, useRef, useState} from 'react'
import {Animated, FlatList, StyleSheet, View} from 'react-native'
import alertImage from '#/assets/images/Alert-2x.png'
import {BottomTabBlurUnderlay} from '#/catalogue/BottomTabBlurUnderlay'
import {createRowOffsets, RowOffsetContext} from '#/catalogue/carousels/rowOffset'
import {isContentCardCollection} from '#/catalogue/contentCards/contentCards'
import {useFooterHeight} from '#/catalogue/footerHeight'
import {NoScreenData} from '#/catalogue/NoScreenData'
import {useFirstScreen} from '#/core/hooks/firstScreen'
import {useIsPainted} from '#/core/hooks/useIsPainted'
import type {ScreenContentCollection} from '#/data/content/records'
import {SCREEN_HOME} from '#/data/screens'
import {useAppSelector} from '#/data/store/hooks'
import {Loader} from '#/design/primitives/Loader'
import {colors} from '#/design/tokens/colors'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {RefreshControl} from '#/platform/scrolling/RefreshControl'
import {useSnap} from '#/platform/scrolling/snap'
import {HomeHeader} from './HomeHeader'
import {HomeRow} from './HomeRow'
import type {HeroCarouselHandle} from './hero/HeroCarousel'
import {useContinueListening} from './useContinueListening'
import {useHomeCollections} from './useHomeCollections'
import {useHomeReports} from './useHomeReports'
import {useHomeStart} from './useHomeStart'
import {usePromotedRows} from './usePromotedRows'
import {useWordmarkChange} from './useWordmarkChange'
import {WORDMARK_HOMEPAGES} from './wordmarks/wordmarks'

// They fill a screen.
const INITIAL_ROWS = 3
const keyExtractor = ({id}: ScreenContentCollection) => id

export function HomeScreen() {
  useCurrentScreen(SCREEN_HOME)
  const {wordmark, rows, favoriteEpisodes, hasFailed, isPulling, pull, refetch} = useHomeCollections()
  useHomeReports({rows, favoriteEpisodes, wordmark, onLeave: refetch})
  useHomeStart()
  const {shownRows, list} = usePromotedRows(rows)
  const hasRows = shownRows.length > 0
  useFirstScreen(rows.length > 0 || hasFailed)
  // Rows of promotional cards come on top of the initial rows, not instead of them.
  const lastInitialIndex = shownRows.findIndex(row => row === rows[INITIAL_ROWS - 1])
  const firstFilledIndex = shownRows.findIndex(row => isContentCardCollection(row) || row.contentCollection?.contentCollectionItems?.items?.length)
  const isListPending = useContinueListening(rows)
  const isPainted = useIsPainted()
  const paddingBottom = useFooterHeight()
  const {change, slide} = useWordmarkChange(hasRows)

  const hero = useRef<HeroCarouselHandle>(null)
  const [hasScrolled, setHasScrolled] = useState(false)
  const snap = useSnap({interval: 0, onRest: yPosition => hero.current?.startOrStopVideosBasedOnScrollPosition({yPosition})})

  const [getRowOffset] = useState(createRowOffsets)
  const renderRow = useCallback(
    ({item, index}: {item: ScreenContentCollection; index: number}) => (
      <RowOffsetContext value={getRowOffset(item.id)}>
        <HomeRow row={item} rowIndex={index} isTop={index <= firstFilledIndex} favoriteEpisodes={favoriteEpisodes} isListPending={isListPending} hero={hero} />
      </RowOffsetContext>
    ),
    [firstFilledIndex, favoriteEpisodes, isListPending, getRowOffset],
  )

  return (
    <View style={styles.screen} testID={`home-screen-${wordmark?.value}`}>
      <HomeHeader wordmark={wordmark} onChange={change} />
      {isPainted && (
        <Animated.View style={[styles.fill, {transform: [{translateX: slide}]}]}>
          <FlatList
            // Resets the scroll position for another home page, and when the rows replace the error message.
            key={`${wordmark?.value ?? WORDMARK_HOMEPAGES.HOME} ${hasFailed && rows.length === 0}`}
            data={shownRows}
            renderItem={renderRow}
            keyExtractor={keyExtractor}
            initialNumToRender={Math.max(INITIAL_ROWS, lastInitialIndex + 1)}
            // Render fewer rows until the user scrolls.
            windowSize={hasScrolled ? 5 : 3}
            onScroll={() => setHasScrolled(true)}
            ListEmptyComponent={isPulling ? undefined : <EmptyList hasFailed={hasFailed} onRetry={refetch} />}
            refreshControl={<RefreshControl refreshing={isPulling} onRefresh={pull} tintColor={colors.White} />}
            // Padding instead of a footer, which would jump each time rows are added.
            contentContainerStyle={[styles.content, {paddingBottom}]}
            {...snap.list}
            {...list}
          />
        </Animated.View>
      )}
      <BottomTabBlurUnderlay />
    </View>
  )
}

/** Loading and error state of the list. */
function EmptyList({hasFailed, onRetry}: {hasFailed: boolean; onRetry: () => unknown}) {
  const email = useAppSelector(state => state.config.support_email)
  if (!hasFailed) {
    return (
      <View style={styles.fill}>
        <Loader />
      </View>
    )
  }
  return (
    <NoScreenData
      title="Whoops!"
      message="We're unable to load this screen right now. Swipe down to reload the screen, or contact support for assistance."
      email={email}
      imgSource={alertImage}
      local
      onRetry={onRetry}
    />
  )
}

const styles = StyleSheet.create({
  screen: {flex: 1, backgroundColor: colors.PrimaryBackground, overflow: 'hidden'},
  content: {flexGrow: 1},
  fill: {flex: 1},
})

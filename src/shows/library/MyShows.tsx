import {useCallback, useEffect, useMemo, useState} from 'react'
import {FlatList, ScrollView, StyleSheet, View} from 'react-native'
import {CannotLoad} from '#/catalogue/CannotLoad'
import {BrazeContentCardsCarousel} from '#/catalogue/contentCards/BrazeContentCardsCarousel'
import {CONTENT_CARD_PLACEMENT} from '#/catalogue/contentCards/contentCards'
import {useBrazeContentCardRow} from '#/catalogue/contentCards/useBrazeContentCardRow'
import {NoEntries} from '#/catalogue/NoEntries'
import {OffsetFooter} from '#/catalogue/OffsetFooter'
import {MODE_EDIT, MODE_SHOW, SeriesTile, TILE_COLUMNS, useTileGrid} from '#/catalogue/SeriesTile'
import {trace} from '#/core/logger/logger'
import {suitsMode} from '#/data/content/appMode'
import {sortByKeyAscending} from '#/data/content/episodeLists'
import type {Favorite} from '#/data/content/records'
import {SCREEN_LIBRARY_MY_SHOWS} from '#/data/screens'
import {useAppSelector} from '#/data/store/hooks'
import {isOnline} from '#/data/store/selectors'
import {Loader} from '#/design/primitives/Loader'
import {TouchableText} from '#/design/primitives/TouchableText'
import {colors} from '#/design/tokens/colors'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {useAllFavorites} from '../follow/useFavorites'
import {Edit} from './Edit'

const SIDE = 18
const PROMOTION_MARGIN = 20

const keyExtractor = (favorite: Favorite | null, index: number) => favorite?.id ?? `${index}`

const getTitle = ({id, series}: Favorite) => {
  if (!series?.title) trace(`MyShows -> formatData: title undefined for ID ${id}`)
  return series?.title ?? ''
}

/** Sorts by title, and fills up the last row of the grid with null. */
function formatData(favorites: Favorite[]): (Favorite | null)[] {
  const missing = (TILE_COLUMNS - (favorites.length % TILE_COLUMNS)) % TILE_COLUMNS
  return [...sortByKeyAscending(favorites, getTitle), ...Array<null>(missing).fill(null)]
}

export function MyShows() {
  useCurrentScreen(SCREEN_LIBRARY_MY_SHOWS)
  const isCurrent = useAppSelector(state => state.screen.currentScreen === SCREEN_LIBRARY_MY_SHOWS)
  // The tab is mounted in the background, so fetch only once it has been opened.
  const [wasOpened, setWasOpened] = useState(isCurrent)
  if (isCurrent && !wasOpened) setWasOpened(true)
  const {favorites, isLoading, deleteFavorite, retry, refetch} = useAllFavorites({skip: !wasOpened})
  const appMode = useAppSelector(state => state.appMode)
  const shown = useMemo(() => favorites.filter(({series}) => suitsMode(appMode, series)), [favorites, appMode])
  const cells = useMemo(() => formatData(shown), [shown])
  const {cards, height} = useBrazeContentCardRow({screen: CONTENT_CARD_PLACEMENT.LIBRARY})
  const {tileStyle, list} = useTileGrid(cards.length > 0 ? height + PROMOTION_MARGIN : 0)

  // Refetch on each visit, as the list may have changed on another device.
  const canRefetch = useAppSelector(isOnline) && isCurrent
  useEffect(() => {
    if (canRefetch) void refetch()
  }, [canRefetch, refetch])

  const [isEditing, setIsEditing] = useState(false)
  useEffect(() => {
    if (!isCurrent) setIsEditing(false)
  }, [isCurrent])

  const renderSeriesTile = useCallback(
    ({item, index}: {item: Favorite | null; index: number}) => {
      if (!item) return <SeriesTile placeHolder style={tileStyle} />
      const {series, seriesID} = item
      const remove = () => void deleteFavorite({seriesID: seriesID ?? '', trackEventProps: {screen_name: SCREEN_LIBRARY_MY_SHOWS, show_name: series?.title}})
      const mode = isEditing ? MODE_EDIT : MODE_SHOW
      return <SeriesTile series={series} seriesID={seriesID ?? undefined} itemIndex={index} mode={mode} deleteFavorite={remove} style={tileStyle} />
    },
    [isEditing, tileStyle, deleteFavorite],
  )

  if (shown.length === 0 && isLoading) {
    return <View style={styles.tab}>{retry ? <CannotLoad onRetry={retry} /> : <Loading />}</View>
  }
  const promotion =
    cards.length > 0 ? (
      <BrazeContentCardsCarousel
        key="library-content-cards"
        contentCards={cards}
        height={height}
        order={1}
        bottomMargin={PROMOTION_MARGIN}
        marginHorizontal={-SIDE}
      />
    ) : null
  if (shown.length === 0)
    return (
      <ScrollView style={styles.tab}>
        {promotion}
        <NoEntries
          title="Follow what you love."
          copy="You can add shows by clicking the “plus” icon on a show listing or page. You’ll follow the show and get notified when new episodes are out!"
        />
        <OffsetFooter />
      </ScrollView>
    )
  return (
    <View style={styles.tab}>
      <EditBar isEditing={isEditing} setIsEditing={setIsEditing} />
      <FlatList
        data={cells}
        renderItem={renderSeriesTile}
        keyExtractor={keyExtractor}
        {...list}
        initialNumToRender={7}
        maxToRenderPerBatch={10}
        windowSize={5}
        ListHeaderComponent={promotion ?? undefined}
        ListFooterComponent={OffsetFooter}
        showsVerticalScrollIndicator={false}
        testID="Favorites List"
      />
    </View>
  )
}

const Loading = () => (
  <View style={styles.loading}>
    <Loader />
  </View>
)

type EditBarProps = {isEditing: boolean; setIsEditing: (isEditing: boolean) => void}

function EditBar({isEditing, setIsEditing}: EditBarProps) {
  const label = isEditing ? 'Done' : 'Edit'
  return (
    <View style={styles.bar}>
      <View style={styles.group}>
        <View style={styles.pencil}>
          <Edit />
        </View>
        <TouchableText text={label} textStyle="body16" hitSlop={SLOP} accessibilityLabel={`${label} button`} onPress={() => setIsEditing(!isEditing)} />
      </View>
    </View>
  )
}

const SLOP = {top: 10, bottom: 10, left: 30, right: 18}

const styles = StyleSheet.create({
  tab: {flex: 1, paddingHorizontal: SIDE, paddingTop: 16, backgroundColor: colors.PrimaryBackground},
  loading: {marginTop: 24, alignItems: 'center'},
  bar: {flexDirection: 'row', justifyContent: 'flex-end', marginBottom: 16},
  group: {flexDirection: 'row', alignItems: 'center'},
  pencil: {width: 18, height: 18, marginRight: 2},
})

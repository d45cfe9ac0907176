import {useCallback, useEffect} from 'react'
import {FlatList, StyleSheet, View} from 'react-native'
import {BottomTabBlurUnderlay} from '#/catalogue/BottomTabBlurUnderlay'
import {CannotLoad} from '#/catalogue/CannotLoad'
import {OffsetFooter} from '#/catalogue/OffsetFooter'
import {EVENTS} from '#/data/analytics/events'
import {trackEvents} from '#/data/analytics/track'
import type {DiscoveryScreenRow} from '#/data/content/records'
import {useAsyncData} from '#/data/hooks/useAsyncData'
import {SCREEN_SEARCH_COLLECTION, type ScreenProps} from '#/data/screens'
import {useAppDispatch} from '#/data/store/hooks'
import type {AppThunk} from '#/data/store/rootReducer'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {LandingGradient} from '#/design/logos/LandingGradient'
import {Image} from '#/design/primitives/Image'
import {Spinner} from '#/design/primitives/Spinner'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {backButton, HeaderIcons} from '#/design/widgets/HeaderIcons'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {DiscoveryCollectionCarousel} from './DiscoveryCollectionCarousel'
import {type Collection, getDiscoveryScreenById, inOrder} from './discovery'

const fetchCollection =
  (id: string): AppThunk<Promise<Collection | null>> =>
  async (_dispatch, getState) => {
    const found = await getDiscoveryScreenById({id, limit: getState().config.discovery.unnumberedRowLimit})
    return found && {...found, rows: inOrder(found.rows, 'Collection')}
  }

function report({title, rows}: Collection) {
  const properties = {screen_name: SCREEN_SEARCH_COLLECTION, collection_label: title}
  trackEvents([
    {eventName: EVENTS.SCREEN_VIEWED, props: properties},
    {eventName: EVENTS.HOME_SHELF_DEPTH, props: {...properties, shelves_displayed: rows.length, shelves_available: rows.length}},
  ])
}

/** An editorial collection. */
export function CollectionScreen({route}: ScreenProps<typeof SCREEN_SEARCH_COLLECTION>) {
  useCurrentScreen(SCREEN_SEARCH_COLLECTION)
  const {id} = route.params
  const dispatch = useAppDispatch()
  const {goBack} = useBrimolaNavigation()
  const {data: collection, retry} = useAsyncData(useCallback(() => dispatch(fetchCollection(id)), [dispatch, id]))
  useEffect(() => {
    if (collection) report(collection)
  }, [collection])

  const title = collection?.title ?? ''
  const renderRow = useCallback(
    ({item, index}: {item: DiscoveryScreenRow; index: number}) => (
      <DiscoveryCollectionCarousel collection={item} rowIndex={index} collectionScreenTitle={title} containerStyle={styles.row} />
    ),
    [title],
  )
  return (
    <View style={styles.screen}>
      <HeaderIcons leftIcons={[backButton(goBack, 'collection-go-back')]} containerStyle={styles.toolbar} leftIconContainerStyle={styles.back} />
      <FlatList
        data={collection?.rows}
        renderItem={renderRow}
        keyExtractor={({id: rowID}) => rowID}
        initialNumToRender={3}
        maxToRenderPerBatch={2}
        bounces={false}
        ListHeaderComponent={<Header {...collection} />}
        ListEmptyComponent={<EmptyList collection={collection} retry={retry} />}
        ListFooterComponent={OffsetFooter}
        contentContainerStyle={styles.content}
      />
      <BottomTabBlurUnderlay />
    </View>
  )
}

/** The title overlaps the lower part of the image. */
const Header = ({title, image}: Partial<Collection>) => (
  <View>
    <View style={styles.header}>
      {image && <Image source={{uri: image}} style={styles.image} />}
      <View style={StyleSheet.absoluteFill}>
        <LandingGradient />
      </View>
    </View>
    <Text textStyle="heading28" style={styles.title} accessibilityRole={title ? AccessibilityRole.HEADER : undefined} testID="collection-title">
      {title}
    </Text>
  </View>
)

/** Loading, error and empty state of the list. */
function EmptyList({collection, retry}: {collection?: Collection | null; retry: () => unknown}) {
  if (collection === undefined) return <Spinner />
  if (collection === null) return <CannotLoad onRetry={retry} />
  if (collection.title) return null
  return (
    <Text textStyle="heading16" style={styles.empty} testID="collection-no-results">
      Collection content coming soon!
    </Text>
  )
}

const HEADER_HEIGHT = 180
const TITLE_TOP = 112

const styles = StyleSheet.create({
  screen: {flex: 1, backgroundColor: colors.PrimaryBackground},
  toolbar: {position: 'absolute', top: -8},
  // The back button must stay visible over artwork of any colour.
  back: {flex: 0, minWidth: 40, paddingVertical: 8, borderRadius: 20, backgroundColor: colors.Black40},
  content: {flexGrow: 1},
  header: {height: HEADER_HEIGHT, backgroundColor: colors.SecondaryBackground},
  image: {width: '100%', height: HEADER_HEIGHT, borderRadius: 4},
  title: {marginTop: TITLE_TOP - HEADER_HEIGHT, marginHorizontal: 20, marginBottom: 24},
  empty: {textAlign: 'center'},
  row: {minHeight: 296, paddingBottom: 16},
})

import {useCallback, useEffect} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import {EVENTS} from '#/core/analytics/events'
import {trackEvents} from '#/core/analytics/track'
import {useAnswer} from '#/core/hooks/useAnswer'
import {useAppDispatch} from '#/data/store/hooks'
import type {AsyncAction} from '#/data/store/rootReducer'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {BottomTabBlurUnderlay} from '#/design/catalogue/BottomTabBlurUnderlay'
import {CannotLoad} from '#/design/catalogue/CannotLoad'
import {OffsetFooter} from '#/design/catalogue/OffsetFooter'
import {Left} from '#/design/icons/app/Left'
import {LandingGradient} from '#/design/logos/LandingGradient'
import {Image} from '#/design/primitives/Image'
import {Loader} from '#/design/primitives/Loader'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {HeaderIcons} from '#/design/widgets/HeaderIcons'
import {SCREEN_SEARCH_COLLECTION, type ScreenProps} from '#/navigation/screens'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {DiscoveryCollectionCarousel} from './DiscoveryCollectionCarousel'
import {type Collection, getDiscoveryScreenById, inOrder} from './discovery'

const fetchCollection =
  (id: string): AsyncAction<Promise<Collection | null>> =>
  async (_dispatch, getState) => {
    const found = await getDiscoveryScreenById({id, limit: getState().config.discovery?.unnumberedRowLimit})
    return found && {...found, rows: inOrder(found.rows, 'Collection')}
  }

function report({title, rows}: Collection) {
  const place = {screen_name: SCREEN_SEARCH_COLLECTION, collection_label: title}
  trackEvents([
    {eventName: EVENTS.SCREEN_VIEWED, props: place},
    {eventName: EVENTS.HOME_SHELF_DEPTH, props: {...place, shelves_displayed: rows.length, shelves_available: rows.length}},
  ])
}

/** What editors have put together under one title. */
export function CollectionScreen({route}: ScreenProps<typeof SCREEN_SEARCH_COLLECTION>) {
  useCurrentScreen(SCREEN_SEARCH_COLLECTION)
  const {id} = route.params
  const dispatch = useAppDispatch()
  const {goBack} = useBrimolaNavigation()
  const {answer: collection, askAgain} = useAnswer(useCallback(() => dispatch(fetchCollection(id)), [dispatch, id]))
  useEffect(() => {
    if (collection) report(collection)
  }, [collection])

  const back = {IconComponent: Left, onPress: goBack, accessibilityLabel: 'Go Back', accessibilityRole: AccessibilityRole.BUTTON, testID: 'collection-go-back'}
  return (
    <View style={styles.screen}>
      <HeaderIcons leftIcons={[back]} containerStyle={styles.toolbar} leftIconContainerStyle={styles.back} />
      <ScrollView bounces={false} contentContainerStyle={styles.content}>
        <View style={styles.header}>
          {collection?.image && <Image source={{uri: collection.image}} style={styles.image} />}
          <View style={StyleSheet.absoluteFill}>
            <LandingGradient />
          </View>
        </View>
        {collection && <Rows {...collection} />}
        {collection === undefined && <Loader />}
        {collection === null && <CannotLoad onRetry={askAgain} />}
        <OffsetFooter />
      </ScrollView>
      <BottomTabBlurUnderlay />
    </View>
  )
}

const Rows = ({title, rows}: Collection) => (
  <View style={styles.rows}>
    <Text textStyle="heading28" style={styles.title} accessibilityRole={AccessibilityRole.HEADER} testID="collection-title">
      {title}
    </Text>
    {!title && rows.length === 0 && (
      <Text textStyle="heading16" style={styles.empty} testID="collection-no-results">
        Collection content coming soon!
      </Text>
    )}
    {rows.map((row, index) => (
      <DiscoveryCollectionCarousel key={row.id} collection={row} rowIndex={index} collectionScreenTitle={title} containerStyle={styles.row} />
    ))}
  </View>
)

const HEADER_HEIGHT = 180
const TITLE_TOP = 112

const styles = StyleSheet.create({
  screen: {flex: 1, backgroundColor: colors.PrimaryBackground},
  toolbar: {position: 'absolute', top: -8},
  // Covers of any colour pass under the arrow.
  back: {flex: 0, minWidth: 40, paddingVertical: 8, borderRadius: 20, backgroundColor: colors.Black40},
  content: {flexGrow: 1},
  header: {height: HEADER_HEIGHT, backgroundColor: colors.SecondaryBackground},
  image: {width: '100%', height: HEADER_HEIGHT, borderRadius: 4},
  // The title lies over the lower part of the picture.
  rows: {marginTop: TITLE_TOP - HEADER_HEIGHT},
  title: {marginHorizontal: 20, marginBottom: 24},
  empty: {marginTop: 25, textAlign: 'center'},
  row: {minHeight: 296, paddingBottom: 16},
})

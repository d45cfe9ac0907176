import {NavigationContext, type NavigationProp, type ParamListBase} from '@react-navigation/native'
import {type ReactNode, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import alertPicture from '#/assets/images/Alert-2x.png'
import {SCREEN_LIBRARY_DOWNLOADS} from '#/core/names/routes'
import {ButtonFilled} from '#/design/ButtonFilled'
import {BottomTabBlurUnderlay} from '#/design/catalogue/BottomTabBlurUnderlay'
import {Carousel} from '#/design/catalogue/carousels/Carousel'
import {FeaturedCarousel} from '#/design/catalogue/carousels/FeaturedCarousel'
import {FeaturedList} from '#/design/catalogue/carousels/FeaturedList'
import {PlaceholderContentCard} from '#/design/catalogue/carousels/PlaceholderContentCard'
import type {FeaturedItem} from '#/design/catalogue/featured/selection'
import {NoEntries} from '#/design/catalogue/NoEntries'
import {NoScreenData} from '#/design/catalogue/NoScreenData'
import {FullscreenPicker} from '#/design/catalogue/pickers/FullscreenPicker'
import {SortButton} from '#/design/catalogue/pickers/SortButton'
import {TabNav} from '#/design/catalogue/TabNav'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {MainBackgroundGradient, TopGradientLayer} from '#/shows/gradients'
import {Listener} from './episode'

const tabs = [
  {label: 'All Episodes', index: 0, display: true},
  {label: 'Playlists', index: 1, display: true},
  {label: 'Extras', index: 2, display: true},
]

function Tabs() {
  const [tabIndex, setTabIndex] = useState(0)
  return <TabNav tabs={tabs} tabIndex={tabIndex} setTabIndex={setTabIndex} textStyle="body14regular" showNewExtrasDot />
}

const group = (label: string, choices: Record<string, string>) => ({
  label,
  options: Object.entries(choices).map(([option, name]) => ({label: name, value: {method: label, option}})),
})
const sorts = group('Sort By', {recent: 'Most Recent', trending: 'Trending', 'a-z': 'Show Title (A-Z)', 'z-a': 'Show Title (Z-A)'})
const languages = group('Language', {en: 'English', es: 'Español', de: 'Deutsch', ko: '한국어', ja: '日本語', fr: 'Français', hi: 'हिन्दी', pt: 'Português'})

function Pickers() {
  const [open, setOpen] = useState<'sort' | 'language' | null>(null)
  const [selection, setSelection] = useState({browse: {'Sort By': 'trending', Language: ['en']}} as Parameters<typeof FullscreenPicker>[0]['selection'])
  const close = () => setOpen(null)
  const submit = (chosen: typeof selection) => {
    setSelection(chosen)
    close()
  }
  return (
    <View style={styles.column}>
      <View style={styles.row}>
        <SortButton onPress={() => setOpen('sort')} testID="sort" />
        <SortButton />
      </View>
      <ButtonFilled title="Choose languages" onPress={() => setOpen('language')} accessibilityLabel="Choose languages" />
      {open === 'sort' && <FullscreenPicker headerText="Sort" selection={selection} buttonGroup={[sorts]} onChange={setSelection} onClose={close} />}
      {open === 'language' && (
        <FullscreenPicker headerText="" selection={selection} checkBoxGroup={[languages]} onSubmit={submit} onReset={close} onClose={close} />
      )}
    </View>
  )
}

const series = {id: 'series', title: 'The Long Way Home', seasonCount: 3, exclusive: true, images: []}
const cards: FeaturedItem[] = [
  {id: '1', series},
  {id: '2', season: {id: 'season', title: 'Season 2: What the River Took', episodeCountFull: 8, series}, exclusiveSeason: true},
  {
    id: '3',
    episode: {
      id: 'episode',
      title: 'The Last Train out of Marlow &amp; Other Stories',
      episodeNumber: 5,
      episodeType: 'full',
      explicit: true,
      duration: 3900,
      publishDate: '2024-01-05T08:00:00Z',
      mediaFeatureKeywords: ['video'],
      listeningHistory: {items: [{percentageCompleted: 40}]},
      series,
    },
  },
  {id: '4', curatedMix: {id: 'mix', title: 'Start Here', episodeCount: 12}},
]

/** Cards open screens; here they open nothing. */
const Screen = ({children}: {children: ReactNode}) => (
  <NavigationContext.Provider value={{navigate: () => {}, goBack: () => {}} as unknown as NavigationProp<ParamListBase>}>
    <Listener>{children}</Listener>
  </NavigationContext.Provider>
)

export const sections = [
  {
    title: 'Rows of cards',
    render: () => (
      <Screen>
        <FeaturedCarousel heading="Featured" items={cards} shelfSource="editorial" />
        <FeaturedCarousel heading="Ranked" items={cards} shelfSource="editorial" hasNumbers />
        <Carousel heading="Loading" items={[{id: '1'}, {id: '2'}, {id: '3'}]} renderItem={() => <PlaceholderContentCard />} />
        <FeaturedList heading="A ranked list" items={cards} shelfSource="editorial" hasNumbers />
      </Screen>
    ),
  },
  {title: 'Tabs', render: () => <Tabs />},
  {title: 'Sort button and pickers', render: () => <Pickers />},
  {
    title: 'A screen that cannot be loaded',
    render: () => <NoScreenData title="Whoops!" imgSource={alertPicture} local email="support@brimola.example" />,
  },
  {
    title: 'Empty lists of the library',
    render: () => (
      <>
        <NoEntries title="Follow Shows" copy="Shows that you follow appear here." />
        <NoEntries title="No Downloads" copy="Episodes that you download appear here." screen={SCREEN_LIBRARY_DOWNLOADS} />
      </>
    ),
  },
  {
    title: 'Backgrounds',
    render: () => (
      <View style={styles.row}>
        <View style={styles.swatch}>
          <MainBackgroundGradient />
        </View>
        <View style={[styles.swatch, styles.artwork]}>
          <TopGradientLayer height={120} color={colors.PrimaryBackground} />
        </View>
        <View style={styles.swatch}>
          <Text>Over the strip</Text>
          <BottomTabBlurUnderlay />
        </View>
      </View>
    ),
  },
]

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', gap: 20},
  column: {gap: 20},
  swatch: {flex: 1, height: 120, overflow: 'hidden'},
  artwork: {backgroundColor: colors.TabSelected},
})

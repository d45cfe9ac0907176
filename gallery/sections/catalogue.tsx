import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import alertPicture from '#/assets/images/Alert-2x.png'
import {AtmosInfo} from '#/catalogue/AtmosInfo'
import {BottomTabBlurUnderlay} from '#/catalogue/BottomTabBlurUnderlay'
import {CannotLoad} from '#/catalogue/CannotLoad'
import {NoEntries} from '#/catalogue/NoEntries'
import {NoScreenData} from '#/catalogue/NoScreenData'
import {FullscreenPicker} from '#/catalogue/pickers/FullscreenPicker'
import {SortButton} from '#/catalogue/pickers/SortButton'
import {TabNav} from '#/catalogue/TabNav'
import {SCREEN_LIBRARY_DOWNLOADS} from '#/data/screens'
import {ButtonFilled} from '#/design/ButtonFilled'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {TabView} from '#/search/results/TabView'
import {MainBackgroundGradient, TopGradientLayer} from '#/shows/gradients'
import {SeasonPickerItem} from '#/shows/SeasonPicker'
import {sections as cards} from './cards'
import {sections as promotions} from './promotions'

const tabs = [
  {label: 'All Episodes', index: 0, display: true},
  {label: 'Playlists', index: 1, display: true},
  {label: 'Extras', index: 2, display: true},
]

function Tabs() {
  const [tabIndex, setTabIndex] = useState(0)
  return <TabNav tabs={tabs} tabIndex={tabIndex} setTabIndex={setTabIndex} textStyle="body14regular" showNewExtrasDot />
}

/** A new search selects the first tab again. */
function SearchTabs() {
  const [search, setSearch] = useState(1)
  return (
    <>
      <TabView
        tabs={tabs}
        defaultTabIndex={0}
        resetPropsToWatch={[search]}
        callback={() => {}}
        renderTabContent={index => <Text style={styles.season}>{`${tabs[index]?.label}, search ${search}`}</Text>}
      />
      <ButtonFilled title="Search again" onPress={() => setSearch(search + 1)} accessibilityLabel="Search again" />
    </>
  )
}

const seasons = [
  {id: '1', seasonNumber: 1, title: 'The Crossing'},
  {id: '2', seasonNumber: 2, title: 'What the River Took'},
]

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

export const sections = [
  ...cards,
  ...promotions,
  {title: 'Tabs', render: () => <Tabs />},
  {title: 'Tabs with their content', render: () => <SearchTabs />},
  {
    title: 'Seasons to choose from',
    render: () => seasons.map(season => <SeasonPickerItem key={season.id} item={season} selectedItemId="1" onPress={() => {}} itemStyle={styles.season} />),
  },
  {title: 'Sort button and pickers', render: () => <Pickers />},
  {
    title: 'A screen that cannot be loaded',
    render: () => <NoScreenData title="Whoops!" imgSource={alertPicture} local email="support@brimola.example" />,
  },
  {title: 'A part of a screen that cannot be loaded', render: () => <CannotLoad onRetry={() => undefined} />},
  {
    title: 'What Dolby Atmos is',
    render: () => (
      <View style={styles.page}>
        <AtmosInfo />
      </View>
    ),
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
          <Text maxFontSizeMultiplier={1}>The page</Text>
          <BottomTabBlurUnderlay />
        </View>
      </View>
    ),
  },
]

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', gap: 20},
  column: {gap: 20},
  season: {marginVertical: 12},
  page: {height: 700},
  swatch: {flex: 1, height: 120, overflow: 'hidden'},
  artwork: {backgroundColor: colors.TabSelected},
})

import {NavigationContext, type NavigationProp, type ParamListBase} from '@react-navigation/native'
import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {Carousel} from '#/catalogue/carousels/Carousel'
import {FeaturedCarousel} from '#/catalogue/carousels/FeaturedCarousel'
import {FeaturedList} from '#/catalogue/carousels/FeaturedList'
import {PlaceholderContentCard} from '#/catalogue/carousels/PlaceholderContentCard'
import {ImageWithPlaceholder} from '#/catalogue/featured/ImageWithPlaceholder'
import type {FeaturedItem} from '#/catalogue/featured/selection'
import {MODE_EDIT, SeriesTile} from '#/catalogue/SeriesTile'
import {colors} from '#/design/tokens/colors'
import {WithUser} from './episode'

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

const WithoutArtwork = () => <ImageWithPlaceholder placeholderText={['Tides', 'Season 2']} placeholderStyle={styles.withoutArtwork} />

/** Cards navigate to screens, which don't exist in the gallery. */
const Screen = ({children}: {children: ReactNode}) => (
  <NavigationContext.Provider value={{navigate: () => {}, goBack: () => {}} as unknown as NavigationProp<ParamListBase>}>
    <WithUser>
      <View style={styles.screen}>{children}</View>
    </WithUser>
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
        <Carousel heading="Centred" items={[{id: '1'}]} renderItem={() => <WithoutArtwork />} scrollViewStyle={styles.centred} />
        <FeaturedList heading="A ranked list" items={cards} shelfSource="editorial" hasNumbers />
      </Screen>
    ),
  },
  {
    title: 'Shows in three columns',
    render: () => (
      <Screen>
        <View style={styles.grid}>
          <SeriesTile series={series} seriesID={series.id} itemIndex={0} style={styles.tile} />
          <SeriesTile series={series} seriesID={series.id} itemIndex={1} mode={MODE_EDIT} style={styles.tile} />
          <SeriesTile placeHolder style={styles.tile} />
        </View>
      </Screen>
    ),
  },
]

const styles = StyleSheet.create({
  grid: {flexDirection: 'row', marginHorizontal: 20},
  tile: {height: 120},
  centred: {justifyContent: 'center'},
  withoutArtwork: {backgroundColor: colors.Obsidian},
  // Full width, as on a screen.
  screen: {gap: 24, marginHorizontal: -16},
})

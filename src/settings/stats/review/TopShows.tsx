import {StyleSheet, View} from 'react-native'
import ofAllTime from '#/assets/images/listeningStats/OfAllTime.png'
import {Image} from '#/design/primitives/Image'
import {colors} from '#/design/tokens/colors'
import {StatText} from '../StatText'
import {useNewStatsConfig} from '../useStatsConfig'
import {Artwork} from './Artwork'
import type {ShowArtwork} from './showArtwork'

/** The second, third and fourth show, each with its place. */
export function TopShows({artwork}: {artwork: ShowArtwork}) {
  const {fallback_image} = useNewStatsConfig()
  const cards = [
    {place: '02', address: artwork.showTwoImageUrl, turned: 7, labelTurned: 40, style: styles.second, corner: styles.left},
    {place: '03', address: artwork.showThreeImageUrl, turned: -15, labelTurned: 40, style: styles.third, corner: styles.left},
    {place: '04', address: artwork.showFourImageUrl, turned: 13, labelTurned: -20, style: styles.fourth, corner: styles.right},
  ]
  return (
    <View style={styles.shows}>
      <View style={styles.words}>
        <StatText text="HERE ARE SOME OF" textStyle="listeningStatsTimes" fitLines={1} />
        {['YOUR', 'TOP', 'SHOWS'].map(word => (
          <StatText key={word} textStyle="listeningStatsObsidian">
            {word}
          </StatText>
        ))}
      </View>
      <View style={styles.cards}>
        {cards.map(({place, address, turned, labelTurned, style, corner}) => (
          <View key={place} style={[styles.card, style]}>
            <Artwork addresses={[address, fallback_image]} size={80} turned={turned} />
            <View style={[styles.label, corner, {transform: [{rotate: `${labelTurned}deg`}]}]} />
            <View style={[styles.place, corner]}>
              <StatText textStyle="listeningStatsLabels">{place}</StatText>
            </View>
          </View>
        ))}
      </View>
    </View>
  )
}

export function OfAllTime({artwork}: {artwork: ShowArtwork}) {
  const {fallback_image} = useNewStatsConfig()
  return (
    <View style={styles.ofAllTime}>
      <Artwork addresses={[artwork.showOneImageUrl, fallback_image]} size="45%" turned={-7.83} />
      <Image local source={ofAllTime} resizeMode="contain" style={styles.title} />
    </View>
  )
}

const LABEL = {position: 'absolute', bottom: -8, width: 25, height: 25} as const

const styles = StyleSheet.create({
  shows: {flexDirection: 'row', justifyContent: 'space-between', padding: 20, borderBottomWidth: 1, borderBottomColor: colors.White},
  words: {flex: 1},
  cards: {width: 190, height: 180},
  card: {position: 'absolute'},
  second: {top: 0, left: 10, zIndex: 1},
  third: {top: 82, left: 30, zIndex: 1},
  fourth: {top: 38, left: 100},
  label: {...LABEL, backgroundColor: colors.Obsidian},
  place: {...LABEL, alignItems: 'center', justifyContent: 'center'},
  left: {left: -10},
  // The fourth card lies beneath its neighbours.
  right: {right: -10},
  ofAllTime: {flexDirection: 'row', alignItems: 'center', justifyContent: 'space-evenly', paddingVertical: 16},
  title: {width: '45%', height: 280},
})

/*
 * Draws the ranking of the top shows: the second to fourth as tilted cards with numbered labels,
 * and the first in a row of its own beside a title picture. Both components get their URLs from
 * the same artwork object and put the configured fallback picture in place of a missing one. A
 * missing show therefore leaves no gap, and the layout can count on a fixed number of cards.
 */
import {StyleSheet, View} from 'react-native'
import ofAllTime from '#/assets/images/listeningStats/OfAllTime.png'
import {Image} from '#/design/primitives/Image'
import {colors} from '#/design/tokens/colors'
import {StatText} from '../StatText'
import {useNewStatsConfig} from '../useStatsConfig'
import {Artwork} from './Artwork'
import type {ShowArtwork} from './showArtwork'

/** The second, third and fourth show with their ranks. */
export function TopShows({artwork}: {artwork: ShowArtwork}) {
  const {fallback_image} = useNewStatsConfig()
  // The rank belongs to the place and not to the data: without a third show, the card "03" is
  // still drawn, with the fallback picture. The artwork and its label have separate angles, and
  // the corner decides on which side the label sticks out.
  const cards = [
    {rank: '02', url: artwork.showTwoImageUrl, rotation: 7, labelRotation: 40, style: styles.second, corner: styles.left},
    {rank: '03', url: artwork.showThreeImageUrl, rotation: -15, labelRotation: 40, style: styles.third, corner: styles.left},
    {rank: '04', url: artwork.showFourImageUrl, rotation: 13, labelRotation: -20, style: styles.fourth, corner: styles.right},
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
        {cards.map(({rank, url, rotation, labelRotation, style, corner}) => (
          <View key={rank} style={[styles.card, style]}>
            <Artwork urls={[url, fallback_image]} size={80} rotation={rotation} />
            <View style={[styles.label, corner, {transform: [{rotate: `${labelRotation}deg`}]}]} />
            <View style={[styles.rank, corner]}>
              <StatText textStyle="listeningStatsLabels">{rank}</StatText>
            </View>
          </View>
        ))}
      </View>
    </View>
  )
}

/**
 * Only the general fallback is used here, not the special one that Highlights tries first, so
 * without artwork the two places can show different pictures.
 */
export function OfAllTime({artwork}: {artwork: ShowArtwork}) {
  const {fallback_image} = useNewStatsConfig()
  return (
    <View style={styles.ofAllTime}>
      <Artwork urls={[artwork.showOneImageUrl, fallback_image]} size="45%" rotation={-7.83} />
      <Image local source={ofAllTime} resizeMode="contain" style={styles.title} />
    </View>
  )
}

/**
 * Shared by the coloured square and the rank on top of it, so that they cover the same spot. They
 * are separate views because only the square is rotated and the number has to stay upright. The
 * const assertion keeps the position as the literal type that the styles require.
 */
const LABEL = {position: 'absolute', bottom: -8, width: 25, height: 25} as const

/**
 * The cards are positioned absolutely and add nothing to their container's size, so it is set by
 * hand. Before rotation, the fourth card with its label reaches 100 + 80 + 10 = 190 to the right,
 * and the third 82 + 80 + 8 = 170 down.
 */
const styles = StyleSheet.create({
  shows: {flexDirection: 'row', justifyContent: 'space-between', padding: 20, borderBottomWidth: 1, borderBottomColor: colors.White},
  words: {flex: 1},
  cards: {width: 190, height: 180},
  card: {position: 'absolute'},
  second: {top: 0, left: 10, zIndex: 1},
  third: {top: 82, left: 30, zIndex: 1},
  fourth: {top: 38, left: 100},
  label: {...LABEL, backgroundColor: colors.Obsidian},
  rank: {...LABEL, alignItems: 'center', justifyContent: 'center'},
  left: {left: -10},
  // The fourth card lies under the others, so its label is on the right.
  right: {right: -10},
  ofAllTime: {flexDirection: 'row', alignItems: 'center', justifyContent: 'space-evenly', paddingVertical: 16},
  title: {width: '45%', height: 280},
})

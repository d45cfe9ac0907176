import {StyleSheet, View} from 'react-native'
import {colors} from '#/design/tokens/colors'
import {CARD_DIMENSION, CARD_MARGIN} from '../cardSize'

/** Skeleton of a card: artwork, two lines of text and a badge. */
export const PlaceholderContentCard = () => (
  <View style={styles.card}>
    <View style={[styles.block, styles.artwork]} />
    <View style={[styles.block, styles.line]} />
    <View style={[styles.block, styles.line]} />
    <View style={[styles.block, styles.badge]} />
  </View>
)

const styles = StyleSheet.create({
  // Opaque blocks would flash on the dark background.
  card: {opacity: 0.2},
  block: {borderRadius: 4, backgroundColor: colors.CloudyBlue},
  artwork: {width: CARD_DIMENSION, height: CARD_DIMENSION, marginTop: CARD_MARGIN, marginRight: CARD_MARGIN, marginBottom: CARD_MARGIN},
  line: {width: CARD_DIMENSION, height: 14, marginBottom: 8},
  badge: {width: 48, height: 14},
})

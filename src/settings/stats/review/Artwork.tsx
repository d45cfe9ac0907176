import {StyleSheet, View, type ViewStyle} from 'react-native'
import {Image} from '#/design/primitives/Image'

type ArtworkProps = {
  /** The first that there is. */
  addresses: (string | null | undefined)[]
  size: number | `${number}%`
  /** Degrees. */
  turned: number
  style?: ViewStyle
}

/** A show's artwork, thrown on the page like a card. */
export const Artwork = ({addresses, size, turned, style}: ArtworkProps) => (
  <View style={[styles.card, {width: size, transform: [{rotate: `${turned}deg`}]}, style]}>
    <Image source={{uri: addresses.find(Boolean)}} style={styles.picture} />
  </View>
)

const styles = StyleSheet.create({
  card: {aspectRatio: 1},
  picture: {width: '100%', height: '100%', borderRadius: 4},
})

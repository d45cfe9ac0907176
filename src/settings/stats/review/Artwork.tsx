import {StyleSheet, View, type ViewStyle} from 'react-native'
import {Image} from '#/design/primitives/Image'

type ArtworkProps = {
  /** The first URL that is set is used. */
  urls: (string | null | undefined)[]
  size: number | `${number}%`
  /** In degrees. */
  rotation: number
  style?: ViewStyle
}

/** A show's artwork, rotated like a card on a table. */
export const Artwork = ({urls, size, rotation, style}: ArtworkProps) => (
  <View style={[styles.card, {width: size, transform: [{rotate: `${rotation}deg`}]}, style]}>
    <Image source={{uri: urls.find(Boolean)}} style={styles.picture} />
  </View>
)

const styles = StyleSheet.create({
  card: {aspectRatio: 1},
  picture: {width: '100%', height: '100%', borderRadius: 4},
})

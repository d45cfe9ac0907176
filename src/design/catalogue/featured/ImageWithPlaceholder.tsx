import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import defaultArtwork from '#/assets/images/default-image.png'
import type {ImageSource} from '#/design/primitives/Image'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {Image} from '#/platform/images/Image'
import {CARD_DIMENSION} from '../cardSize'

type ImageWithPlaceholderProps = {
  /** Several texts are joined. */
  placeholderText?: string | (string | null | undefined)[]
  imageSource?: ImageSource | null
}

/** Artwork, with a text in its place until it has loaded. */
export function ImageWithPlaceholder({placeholderText = '', imageSource}: ImageWithPlaceholderProps) {
  // The title says more than the default artwork, which has an address too in a browser.
  const uri = typeof imageSource === 'object' && (imageSource as unknown) !== defaultArtwork ? imageSource?.uri : undefined
  const [loadedUri, setLoadedUri] = useState<string | null>()
  const text = Array.isArray(placeholderText) ? placeholderText.filter(Boolean).join(': ') : placeholderText
  return (
    <View>
      <View style={styles.box}>
        {(!uri || loadedUri !== uri) && (
          <Text textStyle="heading14" style={styles.text} numberOfLines={3} decodeXmlEntities>
            {text}
          </Text>
        )}
      </View>
      {uri && <Image source={{uri}} style={styles.image} onLoad={() => setLoadedUri(uri)} accessible={false} accessibilityLabel="" />}
    </View>
  )
}

const styles = StyleSheet.create({
  box: {
    width: CARD_DIMENSION,
    height: CARD_DIMENSION,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 4,
    paddingHorizontal: 10,
    backgroundColor: colors.SecondaryBackground,
  },
  text: {textAlign: 'center'},
  image: {position: 'absolute', top: 0, left: 0, width: CARD_DIMENSION, height: CARD_DIMENSION, borderRadius: 4},
})

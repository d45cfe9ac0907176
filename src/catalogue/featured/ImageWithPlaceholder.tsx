import {useState} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import defaultArtwork from '#/assets/images/default-image.png'
import type {ImageSource} from '#/design/primitives/Image'
import {Picture} from '#/design/primitives/Picture'
import {Text, type TextProps} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {CARD_DIMENSION} from '../cardSize'

type ImageWithPlaceholderProps = Pick<TextProps, 'textStyle' | 'numberOfLines'> & {
  /** Several texts are joined with a colon. */
  placeholderText?: string | null | (string | null | undefined)[]
  imageSource?: ImageSource | null
  /** Overrides the default size, that of a card. */
  style?: StyleProp<ViewStyle>
  /** Applied until the artwork has loaded. */
  placeholderStyle?: StyleProp<ViewStyle>
  accessible?: boolean
  accessibilityLabel?: string
  testID?: string
}

/** Artwork with text as a placeholder until it has loaded. */
export function ImageWithPlaceholder({
  placeholderText = '',
  imageSource,
  textStyle = 'heading14',
  numberOfLines = 3,
  style,
  placeholderStyle,
  accessible = false,
  accessibilityLabel = '',
  testID,
}: ImageWithPlaceholderProps) {
  // Show the title instead of the default artwork, which in a browser has a `uri` too.
  const uri = typeof imageSource === 'object' && (imageSource as unknown) !== defaultArtwork ? imageSource?.uri : undefined
  const [loadedUri, setLoadedUri] = useState<string | null>()
  const isPlaceholder = !uri || loadedUri !== uri
  const text = Array.isArray(placeholderText) ? placeholderText.filter(Boolean).join(': ') : placeholderText
  return (
    <View style={[styles.box, style, isPlaceholder && placeholderStyle]} testID={testID}>
      {isPlaceholder && (
        <Text textStyle={textStyle} style={styles.text} numberOfLines={numberOfLines} decodeXmlEntities>
          {text}
        </Text>
      )}
      {uri && (
        <Picture
          source={{uri}}
          style={StyleSheet.absoluteFill}
          onLoad={() => setLoadedUri(uri)}
          accessible={accessible}
          accessibilityLabel={accessibilityLabel}
        />
      )}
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
    overflow: 'hidden',
    backgroundColor: colors.SecondaryBackground,
  },
  text: {textAlign: 'center'},
})

import {StyleSheet, View} from 'react-native'
import {getTitleLines} from '#/design/measure'
import {Image} from '#/design/primitives/Image'
import {Text} from '#/design/Text'
import {type CardViewProps, getBox} from './cardView'
import {calculateContentCardHeight} from './contentCards'

/** A card with a small image next to the text. */
export function BrazeContentCardClassic({card, width}: CardViewProps) {
  const {image, title, cardDescription, extras} = card
  const {imageSize, unscaledHeight, hideImage} = extras
  const picture = {width: imageSize, height: imageSize, marginHorizontal: (unscaledHeight - imageSize) / 2, borderRadius: 4}
  return (
    <View style={[styles.line, getBox(card, width, calculateContentCardHeight(card))]}>
      {!hideImage && <Image source={{uri: image}} style={picture} />}
      <View style={styles.texts}>
        {title && (
          <Text textStyle="heading12" numberOfLines={getTitleLines()} decodeXmlEntities>
            {title}
          </Text>
        )}
        {cardDescription && (
          <Text textStyle="body12" decodeXmlEntities style={styles.description}>
            {cardDescription}
          </Text>
        )}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  line: {flexDirection: 'row', alignItems: 'center'},
  texts: {flex: 1, maxHeight: '100%', marginHorizontal: 10},
  // Text that is too long cuts off the description, not the title.
  description: {flexShrink: 1},
})

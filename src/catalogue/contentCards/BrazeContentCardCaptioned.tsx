import {StyleSheet, View} from 'react-native'
import {getTitleLines} from '#/design/measure'
import {Image} from '#/design/primitives/Image'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {type CardViewProps, fitHeight, getBox} from './cardView'
import {calculateContentCardHeight} from './contentCards'

/** A card with the text below the image. */
export const BrazeContentCardCaptioned = ({card, width}: CardViewProps) => (
  <View style={getBox(card, width, calculateContentCardHeight(card))}>
    <Image source={{uri: card.image}} style={{width: '100%', height: fitHeight(card.extras.imageSize, width)}} />
    <Text textStyle="heading12" numberOfLines={getTitleLines()} decodeXmlEntities style={styles.title}>
      {card.title}
    </Text>
    <Text textStyle="body12" decodeXmlEntities style={styles.description}>
      {card.cardDescription}
    </Text>
  </View>
)

const styles = StyleSheet.create({
  title: {marginTop: 10, marginHorizontal: 10, color: colors.OffWhite},
  description: {flex: 1, marginHorizontal: 10, marginBottom: 10, color: colors.OffWhite},
})

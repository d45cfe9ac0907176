import type {ReactNode} from 'react'
import {StyleSheet, TouchableOpacity, View} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import type {ImageSource} from '#/design/primitives/Image'
import {Text} from '#/design/Text'
import {CARD_DIMENSION, CARD_MARGIN} from '../cardSize'
import {ImageWithPlaceholder} from './ImageWithPlaceholder'

type FeaturedGridTileProps = {
  title: string
  titleTestID?: string
  /** Shown until the artwork has loaded. Defaults to the title. */
  placeholderText?: string | (string | null | undefined)[]
  imageSource: ImageSource
  onPress: () => void
  disabled?: boolean
  accessible?: boolean
  accessibilityLabel: string
  testID: string
  /** Rendered over the artwork. */
  overlay?: ReactNode
  /** Rendered below the title. */
  children: ReactNode
}

export const FeaturedGridTile = ({title, titleTestID, placeholderText = title, imageSource, overlay, children, ...press}: FeaturedGridTileProps) => (
  <TouchableOpacity style={styles.tile} accessibilityRole={AccessibilityRole.BUTTON} {...press}>
    <View>
      <ImageWithPlaceholder placeholderText={placeholderText} imageSource={imageSource} />
      {overlay}
    </View>
    <Text textStyle="heading14regular" style={styles.title} numberOfLines={2} decodeXmlEntities testID={titleTestID}>
      {title}
    </Text>
    {children}
  </TouchableOpacity>
)

const styles = StyleSheet.create({
  tile: {width: CARD_DIMENSION, marginTop: CARD_MARGIN, marginRight: CARD_MARGIN},
  title: {width: CARD_DIMENSION, marginTop: 8},
})

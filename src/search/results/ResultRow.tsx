import type {ReactNode} from 'react'
import {type StyleProp, StyleSheet, TouchableOpacity, View, type ViewStyle} from 'react-native'
import {isAutomation} from '#/core/env'
import {AccessibilityRole, ImportantForAccessibility} from '#/design/accessibility/vocabulary'
import {shorten} from '#/design/measure'
import {HTML} from '#/design/primitives/HTML'
import {Image, type ImageSource} from '#/design/primitives/Image'
import {Text} from '#/design/Text'

type ResultRowProps = {
  title?: string | null
  titleTestID: string
  image: ImageSource
  imageTestID: string
  /** Rendered over the artwork. */
  overlay?: ReactNode
  /** Rendered above the title. */
  above?: ReactNode
  /** Rendered below the title. */
  children?: ReactNode
  /** Rendered below the row's content, with its own touch targets. */
  below?: ReactNode
  onPress: () => void
  style?: StyleProp<ViewStyle>
  testID: string
}

/** The layout of all search results. */
export const ResultRow = ({title, titleTestID, image, imageTestID, overlay, above, children, below, onPress, style, testID}: ResultRowProps) => (
  <TouchableOpacity
    accessible={false}
    focusable={false}
    importantForAccessibility={ImportantForAccessibility.NO}
    onPress={onPress}
    style={[styles.row, style]}
    testID={testID}
  >
    <View style={styles.texts}>
      {/* The whole row is touchable. Screen readers and the keyboard focus only this part, so that `below` stays reachable. */}
      <TouchableOpacity accessible={!isAutomation} accessibilityRole={AccessibilityRole.BUTTON} onPress={onPress} style={styles.result}>
        <View style={styles.artwork} testID={imageTestID}>
          <Image source={image} style={styles.artwork} />
          {overlay}
        </View>
        <View style={styles.texts}>
          {above}
          <Text textStyle="card16" decodeXmlEntities testID={titleTestID}>
            {title ?? ''}
          </Text>
          {children}
        </View>
      </TouchableOpacity>
      {below}
    </View>
  </TouchableOpacity>
)

/** Number of characters of a description. More would not fit. */
const EXCERPT_LENGTH = 100

type DescriptionProps = {html: string; numberOfLines: number; isWhole?: boolean; testID: string}
export const Description = ({html, numberOfLines, isWhole = false, testID}: DescriptionProps) =>
  html === '' ? null : (
    <Text textStyle="body14" numberOfLines={numberOfLines} style={styles.description} testID={testID}>
      <HTML html={isWhole ? html : shorten(html, EXCERPT_LENGTH)} textStyle="body14" />
    </Text>
  )

export const ARTWORK_WIDTH = 88
/** Three pixels per point. */
export const IMAGE_WIDTH = 264

const styles = StyleSheet.create({
  row: {flexDirection: 'row', marginHorizontal: 8, paddingVertical: 12, paddingHorizontal: 12},
  result: {flexDirection: 'row', alignItems: 'flex-start', gap: 12},
  artwork: {width: ARTWORK_WIDTH, height: ARTWORK_WIDTH, borderRadius: 4},
  texts: {flex: 1},
  description: {marginTop: 4},
})

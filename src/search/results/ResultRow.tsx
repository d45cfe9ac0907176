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
  /** Lies over the artwork. */
  overlay?: ReactNode
  /** Stands over the title. */
  above?: ReactNode
  /** Stands under it. */
  children?: ReactNode
  /** Takes presses of its own. */
  below?: ReactNode
  onPress: () => void
  style?: StyleProp<ViewStyle>
  testID: string
}

/** What all results look like. */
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
      {/* The whole row can be pressed; whoever hears it or uses a keyboard finds this part of it. */}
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

/** Characters of a description. More would not fit its lines. */
const EXCERPT_LENGTH = 100

type DescriptionProps = {html: string; numberOfLines: number; isWhole?: boolean; testID: string}
export const Description = ({html, numberOfLines, isWhole = false, testID}: DescriptionProps) =>
  html === '' ? null : (
    <Text textStyle="body14" numberOfLines={numberOfLines} style={styles.description} testID={testID}>
      <HTML html={isWhole ? html : shorten(html, EXCERPT_LENGTH)} textStyle="body14" />
    </Text>
  )

export const ARTWORK_WIDTH = 88
/** Sharp on phones. */
export const IMAGE_WIDTH = 264

const styles = StyleSheet.create({
  row: {flexDirection: 'row', marginHorizontal: 8, paddingVertical: 12, paddingHorizontal: 12},
  result: {flexDirection: 'row', alignItems: 'flex-start', gap: 12},
  artwork: {width: ARTWORK_WIDTH, height: ARTWORK_WIDTH, borderRadius: 4},
  texts: {flex: 1},
  description: {marginTop: 4},
})

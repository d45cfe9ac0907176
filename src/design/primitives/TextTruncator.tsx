import {type ReactNode, useRef, useState} from 'react'
import {type LayoutChangeEvent, type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle} from 'react-native'
import {ImportantForAccessibility} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {MAX_FONT_SCALE} from '#/design/tokens/fonts'
import {type TextStyleName, textStyles} from '#/design/tokens/textStyles'
import {phone} from '#/platform/phone/phone'
import {TouchableText} from './TouchableText'

export type TextTruncatorProps = {
  children?: ReactNode
  textStyle?: TextStyleName
  style?: StyleProp<TextStyle>
  containerStyle?: StyleProp<ViewStyle>
  /** Lines shown while collapsed; 0: all. */
  truncateLines?: number
  /** Hides "Read More", so the text cannot be expanded. */
  suppressTouchableText?: boolean
  buttonTextExpanded?: string
  buttonTextCollapsed?: string
  buttonStyle?: StyleProp<ViewStyle>
  onExpandCallback?: () => void
  testID?: string
}

const DEFAULT_LINE_HEIGHT = 20

/** Truncates text to a number of lines, with a "Read More" button. Measures the text only once, on its first layout. */
export function TextTruncator({
  children = ' ',
  textStyle,
  style,
  containerStyle,
  truncateLines = 0,
  suppressTouchableText = false,
  buttonTextExpanded = 'Read Less',
  buttonTextCollapsed = 'Read More',
  buttonStyle,
  onExpandCallback,
  testID = '',
}: TextTruncatorProps) {
  const [isExpanded, setIsExpanded] = useState(true)
  const [isTruncated, setIsTruncated] = useState(false)
  // A browser may fire `onLayout` again when the text is already truncated.
  const isMeasured = useRef(false)

  const measure = ({nativeEvent}: LayoutChangeEvent) => {
    const {height} = nativeEvent.layout
    // Text in a hidden tab has no height yet.
    if (isMeasured.current || height === 0) return
    isMeasured.current = true
    const preset = textStyle && textStyles[textStyle]
    const lineHeight = StyleSheet.flatten(style)?.lineHeight ?? (preset && 'lineHeight' in preset ? preset.lineHeight : DEFAULT_LINE_HEIGHT)
    // The line height scales with the font. Otherwise large text that fits would still get a "Read More" button.
    const lines = Math.round(height / (lineHeight * Math.min(phone.fontScale(), MAX_FONT_SCALE)))
    setIsTruncated(truncateLines > 0 && lines > truncateLines)
    setIsExpanded(false)
  }

  const toggle = () => {
    if (!isExpanded) onExpandCallback?.()
    setIsExpanded(!isExpanded)
  }

  return (
    <View style={containerStyle} testID={testID}>
      <Text textStyle={textStyle} style={style} numberOfLines={isExpanded ? 0 : truncateLines} onLayout={measure}>
        {children}
      </Text>
      {isTruncated && !suppressTouchableText && (
        // Screen readers on phones read the whole text anyway. In a browser the button stays reachable by keyboard.
        <View importantForAccessibility={ImportantForAccessibility.NO_HIDE_DESCENDANTS} accessibilityElementsHidden>
          <TouchableText text={isExpanded ? buttonTextExpanded : buttonTextCollapsed} onPress={toggle} containerStyle={buttonStyle} />
        </View>
      )}
    </View>
  )
}

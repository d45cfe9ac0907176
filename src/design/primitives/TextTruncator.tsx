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
  /** A fixed excerpt without "Read More". */
  suppressTouchableText?: boolean
  buttonTextExpanded?: string
  buttonTextCollapsed?: string
  buttonStyle?: StyleProp<ViewStyle>
  onExpandCallback?: () => void
  testID?: string
}

const DEFAULT_LINE_HEIGHT = 20

/** Cuts a text to some lines, with a way to read on. Whether it is needed is decided once, when the text is first laid out. */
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
  const [isCut, setIsCut] = useState(false)
  // A browser may report the first layout again when the text is already cut.
  const isMeasured = useRef(false)

  const measure = ({nativeEvent}: LayoutChangeEvent) => {
    const {height} = nativeEvent.layout
    // A text in a hidden tab has no height yet.
    if (isMeasured.current || height === 0) return
    isMeasured.current = true
    const named = textStyle && textStyles[textStyle]
    const lineHeight = StyleSheet.flatten(style)?.lineHeight ?? (named && 'lineHeight' in named ? named.lineHeight : DEFAULT_LINE_HEIGHT)
    // Lines grow with the text, or large text that fits would offer to show more.
    const lines = Math.round(height / (lineHeight * Math.min(phone.fontScale(), MAX_FONT_SCALE)))
    setIsCut(truncateLines > 0 && lines > truncateLines)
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
      {isCut && !suppressTouchableText && (
        // Screen readers of phones read the whole text anyway; a browser's keyboard needs the toggle.
        <View importantForAccessibility={ImportantForAccessibility.NO_HIDE_DESCENDANTS} accessibilityElementsHidden>
          <TouchableText text={isExpanded ? buttonTextExpanded : buttonTextCollapsed} onPress={toggle} containerStyle={buttonStyle} />
        </View>
      )}
    </View>
  )
}

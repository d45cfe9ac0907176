import {StyleSheet, useWindowDimensions} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text, type TextProps} from '#/design/Text'

const NARROW_PHONE = 360

/** A form's title. It ignores the system's text size: it is large already, and would push the form off the screen. */
export function FormHeading(props: Pick<TextProps, 'text' | 'testID'>) {
  const isNarrow = useWindowDimensions().width < NARROW_PHONE
  return <Text {...props} textStyle="heading56" style={isNarrow && styles.narrow} maxFontSizeMultiplier={1} accessibilityRole={AccessibilityRole.HEADER} />
}

const styles = StyleSheet.create({narrow: {fontSize: 36, lineHeight: 42}})

import {StyleSheet, useWindowDimensions} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text, type TextProps} from '#/design/Text'

const NARROW_PHONE = 360

/** The question that a screen asks. Large enough for everybody as it is: if it grew, it would push the form off the screen. */
export function FormHeading(props: Pick<TextProps, 'text' | 'testID'>) {
  const isNarrow = useWindowDimensions().width < NARROW_PHONE
  return <Text {...props} textStyle="heading56" style={isNarrow && styles.narrow} maxFontSizeMultiplier={1} accessibilityRole={AccessibilityRole.HEADER} />
}

const styles = StyleSheet.create({narrow: {fontSize: 36, lineHeight: 42}})

import {type StyleProp, StyleSheet, type TextStyle} from 'react-native'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'

export function Badge({text, style}: {text?: string | null; style?: StyleProp<TextStyle>}) {
  if (!text) return null
  return (
    <Text textStyle="badge" style={[styles.badge, style]} maxFontSizeMultiplier={1}>
      {text}
    </Text>
  )
}

const styles = StyleSheet.create({badge: {backgroundColor: colors.Highlight, borderRadius: 2, overflow: 'hidden', flexShrink: 0}})

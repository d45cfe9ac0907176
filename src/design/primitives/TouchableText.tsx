import {type AccessibilityRole as Role, type StyleProp, type TextStyle, TouchableOpacity, type ViewStyle} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text, type TextProps} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import type {TextStyleName} from '#/design/tokens/textStyles'

type TouchableTextProps = {
  text?: string
  onPress?: () => void
  /** A style lies over the default colour; a name picks that text style instead. */
  textStyle?: StyleProp<TextStyle> | TextStyleName
  textProps?: TextProps
  containerStyle?: StyleProp<ViewStyle>
  maxFontSizeMultiplier?: number
  accessible?: boolean
  accessibilityLabel?: string
  accessibilityRole?: Role
  accessibilityHint?: string
  testID?: string
}

export function TouchableText({
  text = '',
  onPress = () => {},
  textStyle,
  textProps,
  containerStyle,
  maxFontSizeMultiplier = 0,
  accessible,
  accessibilityLabel = text || 'Edit-button',
  accessibilityRole = AccessibilityRole.BUTTON,
  accessibilityHint,
  testID = text,
}: TouchableTextProps) {
  const look: TextProps = textStyle && typeof textStyle === 'string' ? {textStyle} : {style: [{color: colors.Highlight}, textStyle]}
  return (
    <TouchableOpacity
      onPress={onPress}
      style={containerStyle}
      accessible={accessible}
      accessibilityLabel={accessibilityLabel}
      accessibilityRole={accessibilityRole}
      accessibilityHint={accessibilityHint}
      testID={testID}
    >
      <Text text={text} maxFontSizeMultiplier={maxFontSizeMultiplier} {...look} {...textProps} />
    </TouchableOpacity>
  )
}

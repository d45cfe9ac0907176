import {type StyleProp, type TextStyle, TouchableOpacity, type TouchableOpacityProps, type ViewStyle} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text, type TextProps} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import type {TextStyleName} from '#/design/tokens/textStyles'

type TouchableTextProps = Omit<TouchableOpacityProps, 'style' | 'children'> & {
  text?: string
  /** A style is merged with the default colour; the name of a text style replaces it. */
  textStyle?: StyleProp<TextStyle> | TextStyleName
  textProps?: TextProps
  containerStyle?: StyleProp<ViewStyle>
  maxFontSizeMultiplier?: number
}

export function TouchableText({text = '', textStyle, textProps, containerStyle, maxFontSizeMultiplier, ...press}: TouchableTextProps) {
  const textStyleProps: TextProps = textStyle && typeof textStyle === 'string' ? {textStyle} : {style: [{color: colors.Highlight}, textStyle]}
  return (
    <TouchableOpacity style={containerStyle} accessibilityLabel={text || 'Edit-button'} accessibilityRole={AccessibilityRole.BUTTON} testID={text} {...press}>
      <Text text={text} maxFontSizeMultiplier={maxFontSizeMultiplier} {...textStyleProps} {...textProps} />
    </TouchableOpacity>
  )
}

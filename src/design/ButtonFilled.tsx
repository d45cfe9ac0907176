import type {ReactNode} from 'react'
import {type StyleProp, StyleSheet, type TextStyle, TouchableOpacity, type TouchableOpacityProps, View, type ViewStyle} from 'react-native'
import loadingRing from '#/assets/gifs/loading-ring.gif'
import {useRestoreFocus} from './accessibility/useRestoreFocus'
import {AccessibilityRole} from './accessibility/vocabulary'
import {Image} from './primitives/Image'
import {Text} from './Text'
import {colors} from './tokens/colors'
import type {TextStyleName} from './tokens/textStyles'

type ButtonFilledProps = Omit<TouchableOpacityProps, 'children'> & {
  title?: string
  buttonTextStyle?: TextStyleName
  textStyle?: StyleProp<TextStyle>
  renderLeftIcon?: () => ReactNode
  renderIcon?: () => ReactNode
  iconStyle?: StyleProp<ViewStyle>
  /** Shows a spinner; the button can still be pressed. */
  isProcessing?: boolean
}

/** `accessibilityRole` is ignored without an `accessibilityLabel`. */
export function ButtonFilled({
  title = '',
  style,
  buttonTextStyle = 'buttonJumbo',
  textStyle,
  renderLeftIcon,
  renderIcon,
  iconStyle,
  isProcessing = false,
  accessibilityRole = AccessibilityRole.BUTTON,
  ...press
}: ButtonFilledProps) {
  const focus = useRestoreFocus(!press.disabled)
  return (
    <TouchableOpacity
      style={[styles.button, renderLeftIcon && styles.row, isProcessing && styles.processing, style]}
      accessible={false}
      accessibilityRole={press.accessibilityLabel ? accessibilityRole : undefined}
      {...focus}
      {...press}
    >
      {renderLeftIcon && <View style={iconStyle}>{renderLeftIcon()}</View>}
      <Text textStyle={buttonTextStyle} style={[styles.title, textStyle]} maxFontSizeMultiplier={1}>
        {title}
      </Text>
      {renderIcon && <View style={iconStyle}>{renderIcon()}</View>}
      {isProcessing && <Image local source={loadingRing} style={styles.spinner} />}
    </TouchableOpacity>
  )
}

const styles = StyleSheet.create({
  button: {alignItems: 'center', justifyContent: 'center', backgroundColor: colors.ButtonFill, borderRadius: 4, height: 43, paddingHorizontal: 16},
  row: {flexDirection: 'row'},
  processing: {flexDirection: 'row', backgroundColor: colors.Processing},
  title: {textTransform: 'uppercase'},
  spinner: {width: 18, height: 18, marginLeft: 4},
})

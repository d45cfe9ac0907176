import type {ReactNode} from 'react'
import {type Insets, type AccessibilityRole as Role, type StyleProp, StyleSheet, type TextStyle, TouchableOpacity, View, type ViewStyle} from 'react-native'
import loadingRing from '#/assets/gifs/loading-ring.gif'
import {AccessibilityRole} from './accessibility/vocabulary'
import {Image} from './primitives/Image'
import {Text} from './Text'
import {colors} from './tokens/colors'
import type {TextStyleName} from './tokens/textStyles'

export type ButtonFilledProps = {
  title?: string
  onPress?: () => void
  disabled?: boolean
  style?: StyleProp<ViewStyle>
  buttonTextStyle?: TextStyleName
  textStyle?: StyleProp<TextStyle>
  renderLeftIcon?: () => ReactNode
  renderIcon?: () => ReactNode
  iconStyle?: StyleProp<ViewStyle>
  /** Shows that the last press is at work; the button still takes presses. */
  isProcessing?: boolean
  hitSlop?: Insets
  accessible?: boolean
  accessibilityLabel?: string
  accessibilityHint?: string
  /** Applies with an `accessibilityLabel` only. */
  accessibilityRole?: Role
  testID?: string
}

const NO_SLOP = {top: 0, bottom: 0, left: 0, right: 0}

export function ButtonFilled({
  title = '',
  onPress = () => {},
  disabled = false,
  style,
  buttonTextStyle = 'buttonJumbo',
  textStyle,
  renderLeftIcon,
  renderIcon,
  iconStyle,
  isProcessing = false,
  hitSlop = NO_SLOP,
  accessible = false,
  accessibilityLabel,
  accessibilityHint,
  accessibilityRole = AccessibilityRole.BUTTON,
  testID,
}: ButtonFilledProps) {
  return (
    <TouchableOpacity
      onPress={onPress}
      disabled={disabled}
      style={[styles.button, renderLeftIcon && styles.row, isProcessing && styles.processing, style]}
      hitSlop={hitSlop}
      accessible={accessible}
      accessibilityLabel={accessibilityLabel}
      accessibilityHint={accessibilityHint}
      accessibilityRole={accessibilityLabel ? accessibilityRole : undefined}
      testID={testID}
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

import type {ComponentType} from 'react'
import {
  type ImageStyle,
  type Insets,
  type AccessibilityRole as Role,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  TouchableOpacity,
  type ViewStyle,
} from 'react-native'
import {AccessibilityRole, type Importance} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {Image, type ImageSource} from './Image'

/** A component, the address of a picture, or a picture shipped with the application. */
export type Icon = ComponentType<{color?: string; isFilled?: boolean}> | string | ImageSource

type TouchableIconProps = {
  IconComponent?: Icon
  iconColor?: string
  isFilled?: boolean
  /** Of a picture, and laid over the pressable box. */
  iconStyle?: StyleProp<ImageStyle>
  label?: string
  labelStyle?: StyleProp<TextStyle>
  onPress?: () => void
  disabled?: boolean
  hitSlop?: Insets
  accessible?: boolean
  accessibilityLabel?: string
  accessibilityHint?: string
  accessibilityRole?: Role
  importantForAccessibility?: Importance
  testID?: string
  containerStyle?: StyleProp<ViewStyle>
}

const NO_SLOP = {top: 0, bottom: 0, left: 0, right: 0}

const isPicture = (icon: Icon): icon is ImageSource => typeof icon === 'number' || (typeof icon === 'object' && 'uri' in icon)

export function TouchableIcon({
  IconComponent,
  iconColor,
  isFilled,
  iconStyle,
  label,
  labelStyle,
  onPress = () => {},
  disabled = false,
  hitSlop = NO_SLOP,
  accessible = false,
  accessibilityLabel,
  accessibilityHint = accessibilityLabel,
  accessibilityRole = accessibilityLabel ? AccessibilityRole.BUTTON : undefined,
  importantForAccessibility,
  testID,
  containerStyle,
}: TouchableIconProps) {
  const drawIcon = () => {
    if (!IconComponent) return null
    if (typeof IconComponent === 'string') return <Image source={{uri: IconComponent}} style={iconStyle} />
    if (isPicture(IconComponent)) return <Image local source={IconComponent} style={iconStyle} />
    return <IconComponent color={iconColor} isFilled={isFilled} />
  }
  return (
    <TouchableOpacity
      onPress={onPress}
      disabled={disabled}
      hitSlop={hitSlop}
      style={[styles.box, containerStyle, iconStyle as StyleProp<ViewStyle>]}
      accessible={accessible}
      accessibilityLabel={accessibilityLabel}
      accessibilityHint={accessibilityHint}
      accessibilityRole={accessibilityRole}
      importantForAccessibility={importantForAccessibility}
      testID={testID}
    >
      {drawIcon()}
      {label && <Text style={labelStyle}>{label}</Text>}
    </TouchableOpacity>
  )
}

const styles = StyleSheet.create({box: {width: '100%', alignItems: 'center'}})

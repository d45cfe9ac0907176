import type {ComponentType} from 'react'
import {type ImageStyle, type StyleProp, StyleSheet, type TextStyle, TouchableOpacity, type TouchableOpacityProps, type ViewStyle} from 'react-native'
import {useWrittenValue} from '#/design/accessibility/useWrittenValue'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {Image, type ImageSource} from './Image'

/** A component, the address of a picture, or a picture shipped with the application. */
export type Icon = ComponentType<{color?: string}> | string | ImageSource

type IconProps = {
  IconComponent?: Icon
  iconColor?: string
  /** Of a picture, and laid over the pressable box. */
  iconStyle?: StyleProp<ImageStyle>
}

type TouchableIconProps = IconProps &
  Omit<TouchableOpacityProps, 'style' | 'children'> & {
    label?: string
    labelStyle?: StyleProp<TextStyle>
    containerStyle?: StyleProp<ViewStyle>
  }

const isPicture = (icon: Icon): icon is ImageSource => typeof icon === 'number' || (typeof icon === 'object' && 'uri' in icon)

function DrawnIcon({IconComponent, iconColor, iconStyle}: IconProps) {
  if (!IconComponent) return null
  if (typeof IconComponent === 'string') return <Image source={{uri: IconComponent}} style={iconStyle} />
  if (isPicture(IconComponent)) return <Image local source={IconComponent} style={iconStyle} />
  return <IconComponent color={iconColor} />
}

export function TouchableIcon({IconComponent, iconColor, iconStyle, label, labelStyle, containerStyle, ...press}: TouchableIconProps) {
  const name = press.accessibilityLabel
  const written = useWrittenValue(name && label !== name ? label : undefined)
  return (
    <TouchableOpacity
      style={[styles.box, containerStyle, iconStyle as StyleProp<ViewStyle>]}
      accessible={false}
      accessibilityHint={name}
      accessibilityRole={name ? AccessibilityRole.BUTTON : undefined}
      {...written.control}
      {...press}
    >
      <DrawnIcon IconComponent={IconComponent} iconColor={iconColor} iconStyle={iconStyle} />
      {label && (
        <Text {...written.text} style={labelStyle}>
          {label}
        </Text>
      )}
    </TouchableOpacity>
  )
}

const styles = StyleSheet.create({box: {width: '100%', alignItems: 'center'}})

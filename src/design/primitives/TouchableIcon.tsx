import type {ComponentType} from 'react'
import {type ImageStyle, type StyleProp, StyleSheet, type TextStyle, TouchableOpacity, type TouchableOpacityProps, type ViewStyle} from 'react-native'
import {useWrittenValue} from '#/design/accessibility/useWrittenValue'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {Image, type ImageSource} from './Image'

/** A component, the URL of an image, or a bundled image. */
export type Icon = ComponentType<{color?: string}> | string | ImageSource

type IconProps = {
  IconComponent?: Icon
  iconColor?: string
  /** Applied to an image, and also to the touchable around any icon. */
  iconStyle?: StyleProp<ImageStyle>
}

type TouchableIconProps = IconProps &
  Omit<TouchableOpacityProps, 'style' | 'children'> & {
    label?: string
    labelStyle?: StyleProp<TextStyle>
    containerStyle?: StyleProp<ViewStyle>
  }

const isImage = (icon: Icon): icon is ImageSource => typeof icon === 'number' || (typeof icon === 'object' && 'uri' in icon)

function IconContent({IconComponent, iconColor, iconStyle}: IconProps) {
  if (!IconComponent) return null
  if (typeof IconComponent === 'string') return <Image source={{uri: IconComponent}} style={iconStyle} />
  if (isImage(IconComponent)) return <Image local source={IconComponent} style={iconStyle} />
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
      <IconContent IconComponent={IconComponent} iconColor={iconColor} iconStyle={iconStyle} />
      {label && (
        <Text {...written.text} style={labelStyle}>
          {label}
        </Text>
      )}
    </TouchableOpacity>
  )
}

const styles = StyleSheet.create({box: {width: '100%', alignItems: 'center'}})

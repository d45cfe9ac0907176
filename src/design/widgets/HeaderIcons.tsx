import type {ReactNode} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Left} from '#/design/icons/app/Left'
import {type Icon, TouchableIcon} from '#/design/primitives/TouchableIcon'
import {colors} from '#/design/tokens/colors'
import {getHeaderIconsMarginTop} from './headerMargin'

type HeaderIconDescriptor = {
  IconComponent?: Icon
  /** Rendered as it is if there is no `IconComponent`. */
  renderedIcon?: ReactNode
  onPress?: () => void
  accessibilityLabel?: string
  testID?: string
  iconColor?: string
}

type HeaderIconsProps = {
  leftIcons?: HeaderIconDescriptor[]
  rightIcons?: HeaderIconDescriptor[]
  centerComponent?: ReactNode
  containerStyle?: StyleProp<ViewStyle>
  leftIconContainerStyle?: StyleProp<ViewStyle>
  centerContainerStyle?: StyleProp<ViewStyle>
  rightIconContainerStyle?: StyleProp<ViewStyle>
}

/** Extends the touch target up to the next icon. */
const SLOP = {top: 10, bottom: 10, left: 8, right: 8}

const renderIcon = ({IconComponent, renderedIcon, iconColor = colors.White, ...icon}: HeaderIconDescriptor, index: number) => {
  const key = icon.testID ?? icon.accessibilityLabel ?? index
  if (IconComponent) {
    return (
      <TouchableIcon
        key={key}
        IconComponent={IconComponent}
        iconColor={iconColor}
        accessible
        hitSlop={SLOP}
        containerStyle={styles.box}
        iconStyle={styles.icon}
        {...icon}
      />
    )
  }
  return renderedIcon ? <View key={key}>{renderedIcon}</View> : null
}

/** An arrow that goes back to the previous screen. */
export const backButton = (onPress: HeaderIconDescriptor['onPress'], testID?: string, accessibilityLabel = 'Go Back'): HeaderIconDescriptor => ({
  IconComponent: Left,
  onPress,
  accessibilityLabel,
  testID,
})

/** The toolbar at the top of a screen. */
export function HeaderIcons({
  leftIcons = [],
  rightIcons = [],
  centerComponent,
  containerStyle,
  leftIconContainerStyle,
  centerContainerStyle,
  rightIconContainerStyle,
}: HeaderIconsProps) {
  return (
    <View
      accessibilityRole={AccessibilityRole.TOOLBAR}
      pointerEvents="box-none"
      style={[styles.toolbar, {marginTop: getHeaderIconsMarginTop()}, containerStyle]}
    >
      {leftIcons.length > 0 && (
        <View pointerEvents="box-none" style={[styles.left, leftIconContainerStyle]}>
          {leftIcons.map(renderIcon)}
        </View>
      )}
      {centerComponent && <View style={[styles.center, centerContainerStyle]}>{centerComponent}</View>}
      {rightIcons.length > 0 && (
        <View pointerEvents="box-none" style={[styles.right, rightIconContainerStyle]}>
          {rightIcons.map(renderIcon)}
        </View>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  // In a column, a browser would otherwise collapse its height.
  toolbar: {flexGrow: 0, flexBasis: 'auto', flexDirection: 'row', width: '100%', zIndex: 2},
  left: {flex: 0.333, flexDirection: 'row', justifyContent: 'flex-start', marginLeft: 12},
  center: {flex: 0.333, flexDirection: 'row', justifyContent: 'center', marginRight: 12},
  right: {flex: 0.333, flexDirection: 'row', justifyContent: 'flex-end', marginRight: 12},
  box: {width: 40, height: 40},
  // `TouchableIcon` also applies this to the touchable, after `box`, so that is as large as the icon.
  icon: {width: 24, height: 24, marginHorizontal: 8, justifyContent: 'center'},
})

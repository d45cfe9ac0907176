/*
 * Renders a touchable row from an optional icon and an optional label, so a caller can pass either
 * one or both.
 */
import type {ComponentType} from 'react'
import {type AccessibilityRole, StyleSheet, TouchableOpacity, View} from 'react-native'
import {Text} from '#/design/Text'

type IconButtonProps = {
  Icon?: ComponentType
  label?: string
  onPress?: () => void
  accessibilityRole?: AccessibilityRole
  accessibilityHint?: string
}

/**
 * The rest props hold just the role and the hint. Without onPress the row still reacts to touch
 * but does nothing. The label doubles as the testID of its text.
 */
export const IconButton = ({Icon, label, onPress = () => {}, ...accessibilityProps}: IconButtonProps) => (
  <TouchableOpacity onPress={onPress} accessibilityLabel={label} style={styles.row} {...accessibilityProps}>
    {Icon && (
      <View style={styles.icon}>
        <Icon />
      </View>
    )}
    {label && (
      <Text textStyle="body16regular" style={styles.label} testID={label}>
        {label}
      </Text>
    )}
  </TouchableOpacity>
)

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 44},
  icon: {width: 24, height: 24},
  label: {flexShrink: 1},
})

/*
 * Draws a row with a label, its value and an icon button, where the text and the icon run the same
 * onPress. For assistive technology the row is described as one button, so the inner text gives up
 * its own focus.
 */
import type {ComponentType} from 'react'
import {StyleSheet, TouchableOpacity, View} from 'react-native'
import {asOneElement} from '#/design/accessibility/oneElement'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {TouchableIcon} from '#/design/primitives/TouchableIcon'
import {Text} from '#/design/Text'

type SettingsActionProps = {
  label: string
  /** A value beside the label. */
  dataLabel: string
  accessibilityLabel?: string
  icon: ComponentType
  onPress: () => void
  dataLabelTestID?: string
  iconTestID?: string
}

/** An action with a value, such as the size of the cache. */
export function SettingsAction({label, dataLabel, accessibilityLabel, icon, onPress, dataLabelTestID, iconTestID}: SettingsActionProps) {
  // The spoken name falls back to both texts: label "Clear Cache" and dataLabel "12 MB" give
  // "Clear Cache 12 MB". Only null or undefined triggers this; an empty string is kept.
  const name = accessibilityLabel ?? `${label} ${dataLabel}`
  const accessibilityProps = asOneElement({
    accessibilityRole: AccessibilityRole.BUTTON,
    accessibilityLabel: name,
    onActivate: onPress,
  })
  return (
    <View style={styles.row} {...accessibilityProps}>
      {/* Pressing the text does the same as the icon. */}
      <TouchableOpacity onPress={onPress} style={styles.texts} accessible={false} focusable={false}>
        <Text textStyle="heading16">{label}</Text>
        <Text textStyle="bodyMuted12" testID={dataLabelTestID}>
          {dataLabel}
        </Text>
      </TouchableOpacity>
      <TouchableIcon IconComponent={icon} onPress={onPress} accessibilityLabel={name} containerStyle={styles.icon} testID={iconTestID} />
    </View>
  )
}

/**
 * The negative margin lets the 44-point icon area reach 6 points past the right end of the row.
 */
const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', gap: 16, minHeight: 48},
  texts: {flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: 10, paddingVertical: 12},
  icon: {width: 44, height: 44, marginRight: -6, justifyContent: 'center'},
})

import {StyleSheet, Switch, View} from 'react-native'
import {ImportantForAccessibility} from '#/design/accessibility/vocabulary'
import {colors} from '#/design/tokens/colors'
import {phone} from '#/platform/phone/phone'

type SwitchComponentProps = {
  value: boolean
  onToggle: (value: boolean) => void
  disabled?: boolean
  /** For browsers only. On phones the row around the switch has the label. */
  accessibilityLabel?: string
  testID?: string
}

const isIos = phone.os === 'ios'
const TRACK = {true: colors.ToggleSwitchSelected, false: isIos ? 'transparent' : 'white'}
// React Native Web has a separate prop for the thumb while on.
const THUMB = {thumbColor: 'white', activeThumbColor: 'white'}

export const SwitchComponent = ({value, onToggle, disabled, accessibilityLabel, testID}: SwitchComponentProps) => (
  <View
    testID={testID}
    importantForAccessibility={ImportantForAccessibility.IF_NO_AUTOMATION_THEN_NO_HIDE_DESCENDANTS}
    style={isIos && [styles.pill, value ? styles.on : styles.off]}
  >
    <Switch
      value={value}
      onValueChange={onToggle}
      disabled={disabled}
      accessibilityLabel={accessibilityLabel}
      trackColor={TRACK}
      ios_backgroundColor="transparent"
      style={isIos && styles.switch}
      {...THUMB}
    />
  </View>
)

const styles = StyleSheet.create({
  // Before scaling, the switch is larger than the pill and overflows on all sides, so centre it.
  pill: {width: 31, height: 20, alignItems: 'center', justifyContent: 'center', borderWidth: 1.5, borderRadius: 30},
  on: {backgroundColor: colors.ToggleSwitchSelected, borderColor: colors.ToggleSwitchSelected},
  off: {backgroundColor: colors.ToggleSwitchUnselected, borderColor: colors.White},
  // Switches align left by default.
  switch: {alignSelf: 'center', height: 31, transform: [{scale: 0.5}]},
})

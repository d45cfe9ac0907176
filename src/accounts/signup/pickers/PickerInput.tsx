import type {ReactNode} from 'react'
import {StyleSheet, TouchableOpacity, View} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'

type PickerInputProps = {inputLabel?: string; onPress?: () => void; renderIcon?: () => ReactNode; selectedDisplay?: string}

/** A button that looks like a text field and opens a picker. */
export const PickerInput = ({inputLabel = '', onPress = () => {}, renderIcon = () => null, selectedDisplay = ''}: PickerInputProps) => (
  <TouchableOpacity
    onPress={onPress}
    style={styles.field}
    accessible
    accessibilityRole={AccessibilityRole.BUTTON}
    accessibilityLabel={selectedDisplay ? `${inputLabel}, ${selectedDisplay}` : inputLabel}
  >
    <Text textStyle="formLabel">{inputLabel}</Text>
    <View style={styles.row}>
      <Text textStyle="heading28" style={styles.value} numberOfLines={1} adjustsFontSizeToFit maxFontSizeMultiplier={1}>
        {selectedDisplay}
      </Text>
      <View style={styles.icon}>{renderIcon()}</View>
    </View>
  </TouchableOpacity>
)

const styles = StyleSheet.create({
  field: {marginTop: 32, borderBottomWidth: 1, borderBottomColor: colors.White},
  row: {flexDirection: 'row', alignItems: 'center', height: 40},
  value: {flex: 1},
  icon: {width: 24, height: 24},
})

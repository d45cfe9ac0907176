import {ScrollView, type StyleProp, StyleSheet, TouchableOpacity, type ViewStyle} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {CheckmarkChecked, CheckmarkUnchecked} from './Checkmarks'
import type {PickerOption, PickerValue} from './selection'

type CheckBoxGroupProps = {
  options?: PickerOption[]
  selectedOption?: readonly string[]
  optionSelectedCallback?: (value: PickerValue) => void
  listStyle?: StyleProp<ViewStyle>
}

export function CheckBoxGroup({options = [], selectedOption = [], optionSelectedCallback = () => {}, listStyle}: CheckBoxGroupProps) {
  if (!options.length) return null
  return (
    <ScrollView style={listStyle}>
      {options.map(({label, value}, index) => {
        const isChecked = selectedOption.includes(value.option)
        return (
          <TouchableOpacity
            key={value.option}
            onPress={() => optionSelectedCallback(value)}
            style={styles.option}
            hitSlop={SLOP}
            accessibilityRole={AccessibilityRole.CHECKBOX}
            aria-checked={isChecked}
            testID={`checkBox-option-${index}`}
          >
            {isChecked ? <CheckmarkChecked /> : <CheckmarkUnchecked />}
            <Text textStyle="heading16" style={styles.label}>
              {label}
            </Text>
          </TouchableOpacity>
        )
      })}
    </ScrollView>
  )
}

const GAP = 32
const SLOP = {top: GAP / 2, bottom: GAP / 2}

const styles = StyleSheet.create({
  option: {flexDirection: 'row', alignItems: 'center', marginBottom: GAP},
  label: {flexShrink: 1, marginLeft: 20, fontSize: 18, lineHeight: 24},
})

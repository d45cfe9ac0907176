import {StyleSheet, TouchableOpacity, View} from 'react-native'
import {isAutomation} from '#/core/env'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import type {TextStyleName} from '#/design/tokens/textStyles'

/** With `multigroup`, each value has the name of its group and the option. */
type GroupedChoice = {method: string; option: unknown}

export type RadioOption<Value = unknown> = {label: string; value: Value}

type RadioButtonGroupProps<Value> = {
  options?: RadioOption<Value>[] | null
  selectedOption?: unknown
  optionSelectedCallback?: (option: RadioOption<Value>) => void
  multigroup?: boolean
  textStyleOverride?: TextStyleName
}

const getComparedValue = (value: unknown, multigroup: boolean) => (multigroup ? ((value as Partial<GroupedChoice> | null | undefined)?.option ?? value) : value)

export function RadioButtonGroup<Value>({
  options,
  selectedOption,
  optionSelectedCallback = () => {},
  multigroup = false,
  textStyleOverride = 'heading16',
}: RadioButtonGroupProps<Value>) {
  if (!options?.length) return null
  return (
    <View accessibilityRole={AccessibilityRole.RADIOGROUP} style={styles.group}>
      {options.map(({label, value}, index) => {
        const isSelected = getComparedValue(value, multigroup) === selectedOption
        return (
          <TouchableOpacity
            key={label}
            onPress={() => optionSelectedCallback({value, label})}
            hitSlop={SLOP}
            style={styles.option}
            accessible={!isAutomation}
            accessibilityRole={AccessibilityRole.RADIO}
            aria-checked={isSelected}
            testID={`radio-option-${index}`}
          >
            <View style={styles.circle}>{isSelected && <View style={styles.dot} testID={`selected-option-${index}`} />}</View>
            <Text textStyle={textStyleOverride} style={styles.label}>
              {label}
            </Text>
          </TouchableOpacity>
        )
      })}
    </View>
  )
}

const GAP = 35
/** A press between two options selects the nearer one. */
const SLOP = {top: GAP / 2, bottom: GAP / 2}

const styles = StyleSheet.create({
  group: {width: '100%'},
  option: {width: '100%', flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-start', marginBottom: GAP, paddingHorizontal: 22},
  circle: {width: 20, height: 20, alignItems: 'center', justifyContent: 'center', borderWidth: 1, borderColor: colors.White, borderRadius: 10},
  dot: {width: 10, height: 10, borderRadius: 5, backgroundColor: colors.White},
  label: {marginLeft: 20, flexShrink: 1},
})

import {useState} from 'react'
import {ScrollView, StyleSheet, TouchableOpacity, useColorScheme} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Down} from '#/design/icons/app/Down'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {phone} from '#/platform/phone/phone'
import {PickerInput} from './PickerInput'
import {PickerModal} from './PickerModal'
import {getDisplaySelect, type PickerItem} from './values'

type SelectPickerProps = {inputLabel?: string; items?: PickerItem[]; onChange?: (value: string) => void; render?: boolean; selectedValue?: string}

/** Picks one of a few options. `onChange` is called at once on Android, and when the sheet closes on iOS. */
export function SelectPicker({inputLabel = '', items = [], onChange = () => {}, render = false, selectedValue = ''}: SelectPickerProps) {
  const [draft, setDraft] = useState(selectedValue)
  const [isOpen, setIsOpen] = useState(false)
  const isDark = useColorScheme() === 'dark'
  if (!render) return null

  const isIos = phone.os === 'ios'
  const open = () => {
    setDraft(selectedValue)
    setIsOpen(items.length > 0)
  }
  const close = () => {
    setIsOpen(false)
    if (isIos) onChange(draft)
  }
  const choose = (value: string) => {
    setDraft(value)
    if (isIos) return
    setIsOpen(false)
    onChange(value)
  }
  const renderItem = ({label = '', value = ''}: PickerItem) => (
    <TouchableOpacity
      key={value}
      onPress={() => choose(value)}
      style={[styles.item, value === draft && styles.selected]}
      accessibilityRole={AccessibilityRole.RADIO}
      aria-checked={value === draft}
    >
      <Text textStyle="body20regular" style={isDark ? styles.light : styles.dark}>
        {label}
      </Text>
    </TouchableOpacity>
  )
  return (
    <>
      <PickerInput inputLabel={inputLabel} onPress={open} renderIcon={() => <Down />} selectedDisplay={getDisplaySelect(items, selectedValue)} />
      <PickerModal
        name={inputLabel}
        showPicker={isOpen}
        onClose={close}
        renderPicker={() => <ScrollView accessibilityRole={AccessibilityRole.RADIOGROUP}>{items.map(renderItem)}</ScrollView>}
      />
    </>
  )
}

const styles = StyleSheet.create({
  item: {minHeight: 44, alignItems: 'center', justifyContent: 'center'},
  selected: {backgroundColor: colors.CloudyBlue20},
  light: {color: colors.White},
  dark: {color: colors.Black},
})

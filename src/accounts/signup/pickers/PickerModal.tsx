import type {ReactNode} from 'react'
import {Modal, Pressable, StyleSheet, TouchableOpacity, useColorScheme, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'

type PickerModalProps = {name?: string; onClose?: () => void; renderPicker: () => ReactNode; showPicker?: boolean}

/** A bottom sheet like that of the iOS pickers. */
export function PickerModal({name, onClose = () => {}, renderPicker, showPicker = false}: PickerModalProps) {
  const isDark = useColorScheme() === 'dark'
  const {bottom} = useSafeAreaInsets()
  return (
    <Modal visible={showPicker} transparent animationType="slide" onRequestClose={onClose} aria-label={name}>
      <Pressable style={styles.above} onPress={onClose} accessible={false} tabIndex={-1} />
      <Pressable style={[styles.bar, isDark && styles.dark]} onPress={onClose} accessible={false} tabIndex={-1}>
        <TouchableOpacity onPress={onClose} style={styles.done} accessible accessibilityRole={AccessibilityRole.BUTTON} accessibilityLabel="Done">
          <Text textStyle="heading16" style={styles.doneTitle} maxFontSizeMultiplier={1}>
            Done
          </Text>
        </TouchableOpacity>
      </Pressable>
      <View style={[styles.sheet, {height: SHEET + bottom, paddingBottom: bottom}, isDark && styles.dark]}>{renderPicker()}</View>
    </Modal>
  )
}

const BAR = 44
const SHEET = 275 - BAR // plus the bottom safe area
const styles = StyleSheet.create({
  above: {flex: 1, cursor: 'auto'},
  bar: {height: BAR, alignItems: 'flex-end', justifyContent: 'center', backgroundColor: colors.PaleGrey, cursor: 'auto'},
  sheet: {backgroundColor: colors.OffWhite},
  dark: {backgroundColor: colors.Black},
  done: {height: BAR, justifyContent: 'center', paddingHorizontal: 16},
  doneTitle: {fontSize: 17, color: '#007aff'},
})

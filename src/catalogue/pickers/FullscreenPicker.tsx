import {BlurView} from 'expo-blur'
import {useState} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import type {SortSettings} from '#/data/content/episodeLists'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {ButtonFilled} from '#/design/ButtonFilled'
import {Close} from '#/design/icons/app/Close'
import {ScreenModal} from '#/design/ScreenModal'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {HeaderIcons} from '#/design/widgets/HeaderIcons'
import {useModalHeaderMargin} from '#/design/widgets/headerMargin'
import {RadioButtonGroup} from '#/design/widgets/RadioButtonGroup'
import {phone} from '#/platform/phone/phone'
import {BLUR_INTENSITY} from '../blur'
import {CheckBoxGroup} from './CheckBoxGroup'
import {choose, getChecked, getChoices, type PickerGroup, toggle} from './selection'

type FullscreenPickerProps = {
  headerText?: string
  /** The initial selection. Later changes are ignored. */
  selection: SortSettings
  /** Radio buttons. Each change calls `onChange`. */
  buttonGroup?: PickerGroup[]
  /** Checkboxes. "Apply" calls `onSubmit`. */
  checkBoxGroup?: PickerGroup[]
  onClose?: () => void
  onChange?: (selection: SortSettings) => void
  onSubmit?: (selection: SortSettings) => void
  onReset?: () => void
}

export function FullscreenPicker({
  headerText = 'Header',
  selection,
  buttonGroup = [],
  checkBoxGroup = [],
  onClose = () => {},
  onChange = () => {},
  onSubmit = () => {},
  onReset = () => {},
}: FullscreenPickerProps) {
  const [chosen, setChosen] = useState(selection)
  const marginTop = useModalHeaderMargin()
  const {bottom} = useSafeAreaInsets()
  const leftIcons = [{IconComponent: Close, onPress: onClose, accessibilityLabel: 'Back button'}]

  const change = (next: SortSettings) => {
    setChosen(next)
    onChange(next)
  }
  return (
    <ScreenModal transparent onRequestClose={onClose} aria-label={headerText || [...buttonGroup, ...checkBoxGroup][0]?.label}>
      <BlurView tint="dark" intensity={BLUR_INTENSITY} style={StyleSheet.absoluteFill}>
        <View style={[styles.tint, phone.os === 'android' && styles.opaque]} />
      </BlurView>
      <HeaderIcons leftIcons={leftIcons} containerStyle={[styles.toolbar, {marginTop}]} />
      <View style={[styles.content, {marginBottom: bottom}]}>
        {headerText !== '' && (
          <Text textStyle="heading28" style={styles.header} accessibilityRole={AccessibilityRole.HEADER}>
            {headerText}
          </Text>
        )}
        {buttonGroup.length > 0 && (
          <ScrollView style={styles.radioGroups}>
            {buttonGroup.map(({label, options}) => (
              <View key={label}>
                <GroupLabel label={label} />
                <RadioButtonGroup
                  multigroup
                  options={options}
                  selectedOption={getChoices(chosen)[label]}
                  optionSelectedCallback={({value}) => change(choose(chosen, value))}
                />
              </View>
            ))}
          </ScrollView>
        )}
        {checkBoxGroup.map(({label, options}) => (
          <View key={label} style={styles.checkBoxes} testID="checkBox-container">
            <GroupLabel label={label} />
            <CheckBoxGroup
              options={options}
              selectedOption={getChecked(chosen, label)}
              optionSelectedCallback={value => setChosen(toggle(chosen, value))}
              listStyle={styles.checkBoxList}
            />
            <View style={styles.buttons} testID="submit-button-container">
              <ButtonFilled
                title="Apply"
                onPress={() => onSubmit(chosen)}
                accessible
                accessibilityLabel="Apply"
                accessibilityHint="Applies Language Options"
                testID="apply-button"
              />
              <ButtonFilled
                title="Reset"
                onPress={onReset}
                style={styles.reset}
                textStyle={styles.resetTitle}
                accessible
                accessibilityLabel="Reset"
                accessibilityHint="Resets Language Options"
                testID="reset-button"
              />
            </View>
          </View>
        ))}
      </View>
    </ScreenModal>
  )
}

const GroupLabel = ({label}: {label: string}) => (
  <Text textStyle="heading20" style={styles.groupLabel} accessibilityRole={AccessibilityRole.HEADER}>
    {label}
  </Text>
)

const styles = StyleSheet.create({
  tint: {flex: 1, backgroundColor: colors.SecondaryBackground70},
  // Android has no blur, and the text behind would be readable.
  opaque: {backgroundColor: colors.SecondaryBackground},
  toolbar: {marginBottom: 16},
  content: {flex: 1, marginHorizontal: '5%'},
  header: {textAlign: 'center', marginBottom: 24},
  groupLabel: {marginBottom: 24},
  radioGroups: {flexGrow: 0},
  checkBoxes: {flex: 1},
  checkBoxList: {marginBottom: 170},
  buttons: {position: 'absolute', bottom: 0, left: '10%', right: '10%', height: 130, gap: 12},
  reset: {backgroundColor: colors.Transparent, borderWidth: 1, borderColor: colors.White},
  resetTitle: {color: colors.White},
})

import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {ButtonFilled} from '#/design/ButtonFilled'
import {Checkmark} from '#/design/icons/app/Checkmark'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {RadioButtonGroup, type RadioOption} from './RadioButtonGroup'

type RadioButtonGroupWithSubmitProps<Value> = {
  title: string
  options?: RadioOption<Value>[]
  /** Later changes are ignored. */
  initialOption: Value
  buttonText: string
  onSubmit: (value: Value) => void
  feedbackText: string
  feedbackMessageVisible: boolean
  setFeedbackMessageVisible: (visible: boolean) => void
}

export function RadioButtonGroupWithSubmit<Value>({
  title,
  options,
  initialOption,
  buttonText,
  onSubmit,
  feedbackText,
  feedbackMessageVisible,
  setFeedbackMessageVisible,
}: RadioButtonGroupWithSubmitProps<Value>) {
  const [chosen, setChosen] = useState(initialOption)

  const choose = ({value}: RadioOption<Value>) => {
    if (value === chosen) return
    setChosen(value)
    setFeedbackMessageVisible(false)
  }

  const submit = () => {
    onSubmit(chosen)
    setFeedbackMessageVisible(true)
  }

  return (
    <View style={styles.panel}>
      <View style={styles.band}>
        <Text textStyle="heading20" style={styles.title}>
          {title}
        </Text>
      </View>
      <View style={styles.body}>
        <RadioButtonGroup options={options} selectedOption={chosen} optionSelectedCallback={choose} textStyleOverride="heading14" />
        <ButtonFilled title={buttonText} onPress={submit} style={styles.submit} accessible accessibilityLabel={buttonText} />
      </View>
      {feedbackMessageVisible && (
        <View style={styles.feedback}>
          <Checkmark stroke={colors.SecondaryBackground} style={styles.checkmark} />
          <Text textStyle="heading14" style={styles.feedbackText} testID="ad-feedback-text">
            {feedbackText}
          </Text>
        </View>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  panel: {width: '100%', marginVertical: 18, borderWidth: 1, borderColor: colors.AnotherGrey, borderRadius: 4},
  band: {paddingHorizontal: 18, backgroundColor: colors.SecondaryBackground, borderTopLeftRadius: 3, borderTopRightRadius: 3},
  title: {marginVertical: 13},
  body: {alignItems: 'center', paddingVertical: 26, borderTopWidth: 1, borderTopColor: colors.AnotherGrey},
  submit: {width: '90%'},
  feedback: {
    width: '100%',
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-start',
    backgroundColor: colors.ModalBackground,
    borderBottomLeftRadius: 3,
    borderBottomRightRadius: 3,
  },
  checkmark: {marginHorizontal: 19},
  feedbackText: {maxWidth: '80%', flexShrink: 1, color: colors.SecondaryBackground},
})

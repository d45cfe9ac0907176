import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {ButtonFilled} from '#/design/ButtonFilled'
import {EmailInput} from '#/design/form/EmailInput'
import {PasswordInput} from '#/design/form/PasswordInput'
import {SubmitButton} from '#/design/form/SubmitButton'
import {TextInput} from '#/design/form/TextInput'
import {AddCircle} from '#/design/icons/app/AddCircle'
import {Calendar} from '#/design/icons/app/Calendar'
import {Left} from '#/design/icons/app/Left'
import {Right} from '#/design/icons/app/Right'
import {Support} from '#/design/icons/app/Support'
import {LargeButton} from '#/design/LargeButton'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {GradientTopDown} from '#/design/widgets/GradientTopDown'
import {HeaderIcons} from '#/design/widgets/HeaderIcons'
import {RadialGradientSVG} from '#/design/widgets/RadialGradientSVG'
import {RadioButtonGroup} from '#/design/widgets/RadioButtonGroup'
import {RadioButtonGroupWithSubmit} from '#/design/widgets/RadioButtonGroupWithSubmit'
import {StatusBarOpacityScrollView} from '#/design/widgets/StatusBarOpacityScrollView'
import {SwitchComponent} from '#/design/widgets/SwitchComponent'
import {withBackground} from '#/design/widgets/withBackground'
import {type Section, Specimen, Stage} from '../Specimen'

const ORDERS = [
  {label: 'Newest first', value: {method: 'sort', option: 'newest'}},
  {label: 'Oldest first', value: {method: 'sort', option: 'oldest'}},
]
const CHOICES = [
  {label: 'Show me ads that may interest me', value: true},
  {label: 'Show me any ads', value: false},
]

function Orders() {
  const [order, setOrder] = useState('newest')
  return <RadioButtonGroup options={ORDERS} multigroup selectedOption={order} optionSelectedCallback={({value}) => setOrder(value.option)} />
}

function AdChoice() {
  const [isSaved, setIsSaved] = useState(true)
  return (
    <RadioButtonGroupWithSubmit
      title="Advertising"
      options={CHOICES}
      initialOption={true}
      buttonText="Save"
      onSubmit={() => {}}
      feedbackText="Your choice has been saved."
      feedbackMessageVisible={isSaved}
      setFeedbackMessageVisible={setIsSaved}
    />
  )
}

function Switches() {
  const [isOn, setIsOn] = useState(true)
  return (
    <View style={styles.row}>
      <SwitchComponent value={isOn} onToggle={setIsOn} accessibilityLabel="Download new episodes" testID="switch" />
      <SwitchComponent value={!isOn} onToggle={on => setIsOn(!on)} accessibilityLabel="Download by hand" />
      <SwitchComponent value disabled onToggle={() => {}} accessibilityLabel="Wi-Fi only" />
    </View>
  )
}

const IDLE_FORM = {isBusy: false, submit: async () => {}}

const PlainScreen = ({text}: {text: string}) => <Text style={styles.screenText}>{text}</Text>
const Screen = withBackground(PlainScreen)

export const sections: Section[] = [
  {
    title: 'Buttons',
    render: () => (
      <>
        <Specimen label="filled, at work, disabled" style={styles.column}>
          <ButtonFilled title="Next" accessibilityLabel="Next" />
          <ButtonFilled title="Log In" isProcessing accessibilityLabel="Log In" />
          <ButtonFilled title="Resend" disabled accessibilityLabel="Resend" />
        </Specimen>
        <Specimen label="with icons" style={styles.column}>
          <ButtonFilled title="Follow" renderLeftIcon={() => <AddCircle />} iconStyle={styles.leftIcon} accessibilityLabel="Follow" />
          <ButtonFilled
            title="More"
            style={styles.iconRow}
            renderIcon={() => <Right color={colors.Black} />}
            iconStyle={styles.rightIcon}
            accessibilityLabel="More"
          />
        </Specimen>
        <Specimen label="of the sign-in screens">
          <View style={styles.column}>
            <LargeButton title="Create Account" hint="Navigate to create account screen" />
            <LargeButton title="Log In" hint="Navigate to log in screen" isOutlined />
          </View>
        </Specimen>
      </>
    ),
  },
  {
    title: 'Forms',
    render: () => (
      <>
        <Specimen label="a form: fields with a hint and with errors, and its button">
          <TextInput label="Name" value="Ada" placeholder="As others see it" />
          <EmailInput value="ada@" error="Please enter a valid e-mail" />
          <PasswordInput error="Please enter your password" />
          <SubmitButton form={IDLE_FORM} title="Next" />
        </Specimen>
        <Specimen label="one of several">
          <Orders />
        </Specimen>
        <Specimen label="one of several, to submit">
          <AdChoice />
        </Specimen>
        <Specimen label="switches: on, off, disabled">
          <Switches />
        </Specimen>
      </>
    ),
  },
  {
    title: 'Screen frames',
    render: () => (
      <>
        <Stage label="toolbar, and the standard background" height={150}>
          <Screen text="A screen of sign-in" />
          <View style={styles.over}>
            <HeaderIcons
              leftIcons={[{IconComponent: Left, accessibilityLabel: 'Back'}]}
              centerComponent={<Text textStyle="heading16" numberOfLines={1} maxFontSizeMultiplier={1} text="My Shows" />}
              rightIcons={[
                {IconComponent: Calendar, accessibilityLabel: 'Releases'},
                {IconComponent: Support, accessibilityLabel: 'Help', iconColor: colors.Highlight},
              ]}
            />
          </View>
        </Stage>
        <Stage label="scrolled beneath the status bar (iOS)" height={110}>
          <StatusBarOpacityScrollView tabIndex={0} style={styles.low} contentContainerStyle={styles.scrolled}>
            {Array.from({length: 8}, (_, index) => `Line ${index + 1}`).map(line => (
              <Text key={line}>{line}</Text>
            ))}
          </StatusBarOpacityScrollView>
        </Stage>
        <Specimen label="gradients" style={styles.gradients}>
          <View style={styles.gradient}>
            <GradientTopDown />
          </View>
          <View style={styles.gradient}>
            <GradientTopDown colorTop={colors.Highlight} colorBottom={colors.Highlight} opacityBottom={0} />
          </View>
          <View style={styles.gradient}>
            <RadialGradientSVG colorTop={colors.Kelp} colorBottom={colors.Daintree} rectX="-50%" rectWidth="200%" />
          </View>
        </Specimen>
      </>
    ),
  },
]

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', gap: 24},
  column: {gap: 12},
  iconRow: {flexDirection: 'row'},
  leftIcon: {marginRight: 8},
  rightIcon: {width: 20, height: 20, marginLeft: 4},
  over: {position: 'absolute', top: 0, left: 0, right: 0},
  screenText: {marginTop: 90, textAlign: 'center'},
  low: {maxHeight: 110},
  scrolled: {padding: 12},
  gradients: {flexDirection: 'row', gap: 12},
  gradient: {flex: 1, height: 80},
})

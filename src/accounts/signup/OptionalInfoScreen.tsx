import {usePreventRemove} from '@react-navigation/native'
import {useContext, useEffect, useState} from 'react'
import {StyleSheet} from 'react-native'
import {shallowEqual} from 'react-redux'
import {updateUserAttributes} from '#/accounts/session/credentials'
import {useNavigateToNextScreen} from '#/accounts/session/useNavigateToNextScreen'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {Text} from '#/design/Text'
import {setCurrentScreen} from '#/navigation/currentScreen'
import {SCREEN_AUTH, SCREEN_AUTH_SIGNUP, SCREEN_SIGNUP_OPTIONAL_INFO} from '#/navigation/screens'
import {ButtonText} from '../form/ButtonText'
import {FormHeading} from '../form/FormHeading'
import {FormScreen} from '../form/FormScreen'
import {SignUpContext} from './contexts'
import {NextButton} from './NextButton'
import {DatePicker} from './pickers/DatePicker'
import {PhoneInput} from './pickers/PhoneInput'
import {SelectPicker} from './pickers/SelectPicker'

const SCREEN_NAME = [SCREEN_AUTH, SCREEN_AUTH_SIGNUP, SCREEN_SIGNUP_OPTIONAL_INFO].join(' - ')

/** Details that the listener may give. The account exists by now, so there is no way back. */
export function OptionalInfoScreen() {
  const dispatch = useAppDispatch()
  const {navigateToNextScreen} = useNavigateToNextScreen()
  const {birthDate, setBirthDate, gender, setGender, phone, setPhone} = useContext(SignUpContext)
  const fields = useAppSelector(state => state.config.onboarding?.optional_field_display, shallowEqual)
  const genders = useAppSelector(state => state.config.onboarding?.gender_options)
  const [isSaving, setIsSaving] = useState(false)
  usePreventRemove(true, () => {})
  useEffect(() => {
    void dispatch(setCurrentScreen(SCREEN_NAME))
  }, [dispatch])

  // What the service refuses is not worth holding the listener up for.
  const save = async () => {
    setIsSaving(true)
    await updateUserAttributes({birthDate, gender, phone})
    navigateToNextScreen()
  }

  return (
    <FormScreen>
      <FormHeading text="Last bit of info." />
      <Text textStyle="body18" style={styles.text}>
        This optional information helps us tailor our communication with you.
      </Text>
      <DatePicker inputLabel="Date of Birth" render={fields?.birthDate} selectedValue={birthDate} onChange={setBirthDate} />
      <SelectPicker inputLabel="Gender" items={genders} render={fields?.gender} selectedValue={gender} onChange={setGender} />
      <PhoneInput render={fields?.phoneNumber} setPhone={setPhone} />
      {/* Can still be pressed while it waits. */}
      <NextButton customTitle={isSaving ? 'In Progress' : 'Next'} onPress={save} containerStyle={styles.next} />
      <ButtonText
        title="Skip"
        onPress={navigateToNextScreen}
        textStyle="buttonLargeWhite"
        accessibilityLabel="Skip"
        accessibilityHint="Navigate to the next screen without submitting the fields on this screen"
        style={styles.skip}
      />
    </FormScreen>
  )
}

const styles = StyleSheet.create({text: {marginTop: 16}, next: {marginTop: 40}, skip: {marginTop: 12}})

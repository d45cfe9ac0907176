import {usePreventRemove} from '@react-navigation/native'
import {useContext, useEffect, useState} from 'react'
import {Keyboard, StyleSheet} from 'react-native'
import {shallowEqual} from 'react-redux'
import {updateUserAttributes} from '#/accounts/session/credentials'
import {SCREEN_AUTH, SCREEN_AUTH_SIGNUP, SCREEN_SIGNUP_BROWSE_BY_POPULARITY, SCREEN_SIGNUP_OPTIONAL_INFO, type ScreenProps} from '#/data/screens'
import {useAppSelector} from '#/data/store/hooks'
import {ButtonText} from '#/design/form/ButtonText'
import {FormHeading} from '#/design/form/FormHeading'
import {FormScreen} from '#/design/form/FormScreen'
import {Text} from '#/design/Text'
import {withBackground} from '#/design/widgets/withBackground'
import {latestOnly} from '#/platform/async/staleResponses'
import {useScreenName} from '../useScreenName'
import {SignUpContext} from './contexts'
import {NextButton} from './NextButton'
import {DatePicker} from './pickers/DatePicker'
import {PhoneInput} from './pickers/PhoneInput'
import {SelectPicker} from './pickers/SelectPicker'

/** Optional personal details. The account exists by now, so going back is disabled. */
export const OptionalInfoScreen = withBackground(({navigation}: ScreenProps<typeof SCREEN_SIGNUP_OPTIONAL_INFO>) => {
  const {birthDate, setBirthDate, gender, setGender, phone, setPhone} = useContext(SignUpContext)
  const fields = useAppSelector(state => state.config.onboarding.optional_field_display, shallowEqual)
  const genders = useAppSelector(state => state.config.onboarding.gender_options)
  const [isSaving, setIsSaving] = useState(false)
  usePreventRemove(true, () => {})
  useScreenName(SCREEN_AUTH, SCREEN_AUTH_SIGNUP, SCREEN_SIGNUP_OPTIONAL_INFO)

  // The user may press "Skip" while saving. The stale response must not navigate, even if they have come back meanwhile.
  const [saves] = useState(latestOnly)
  useEffect(() => navigation.addListener('blur', saves.end), [navigation, saves])

  // Continues even if saving fails: optional details should not block the user.
  const save = async () => {
    const isLatest = saves.begin()
    setIsSaving(true)
    await updateUserAttributes({birthDate, gender, phone})
    setIsSaving(false)
    if (isLatest()) openNextScreen()
  }
  const openNextScreen = () => {
    Keyboard.dismiss() // Android would leave it open on the next screen
    navigation.navigate(SCREEN_SIGNUP_BROWSE_BY_POPULARITY)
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
      {/* Not disabled while saving. */}
      <NextButton customTitle={isSaving ? 'In Progress' : 'Next'} onPress={save} containerStyle={styles.next} />
      <ButtonText
        title="Skip"
        onPress={openNextScreen}
        textStyle="buttonLargeWhite"
        accessibilityLabel="Skip"
        accessibilityHint="Navigate to the next screen without submitting the fields on this screen"
        style={styles.skip}
      />
    </FormScreen>
  )
})

const styles = StyleSheet.create({text: {marginTop: 16}, next: {marginTop: 40}, skip: {marginTop: 12}})

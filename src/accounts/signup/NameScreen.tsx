import {useContext, useState} from 'react'
import {StyleSheet} from 'react-native'
import {ERROR_TYPE_SIGNUP_NAME, isValidName, stripName} from '#/accounts/session/validation'
import {parseName} from '#/core/text'
import {ANALYTICS_ITEM_SELECTED_VALUES, EVENTS} from '#/data/analytics/events'
import {trackEvents} from '#/data/analytics/track'
import type {ScreenProps} from '#/data/screens'
import {SCREEN_AUTH_SIGNIN_EMAIL, SCREEN_SIGNUP_EMAIL, SCREEN_SIGNUP_NAME} from '#/data/screens'
import type {ErrorState} from '#/design/form/Field'
import {FormHeading} from '#/design/form/FormHeading'
import {FormScreen} from '#/design/form/FormScreen'
import {TextInput} from '#/design/form/TextInput'
import {useErrorMessage} from '#/design/form/useErrorMessage'
import {useSubmit} from '#/design/form/useSubmit'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {SignUpContext} from './contexts'
import {NextButton} from './NextButton'

export function NameScreen({navigation}: ScreenProps<typeof SCREEN_SIGNUP_NAME>) {
  const {name, setName} = useContext(SignUpContext)
  const missingName = useErrorMessage(ERROR_TYPE_SIGNUP_NAME)
  const [error, setError] = useState<ErrorState>(null)
  useCurrentScreen(SCREEN_SIGNUP_NAME)

  const edit = (text: string) => {
    const stripped = stripName(text)
    setName(stripped)
    if (isValidName(stripped)) setError(null)
  }

  const check = () => {
    const isValid = isValidName(name)
    if (!isValid) setError(missingName ?? null)
    return isValid
  }
  const openNextScreen = () => {
    const {first, last} = parseName(name)
    trackEvents([
      {eventName: EVENTS.CREATE_ACCOUNT_ADD_NAME, props: {first_name: first, last_name: last, screen_name: 'Add Name'}},
      {
        eventName: EVENTS.ITEM_SELECTED,
        props: {object_label: 'Next', object_type: ANALYTICS_ITEM_SELECTED_VALUES.BUTTON, screen_name: 'Create Name'},
      },
    ])
    navigation.navigate(SCREEN_SIGNUP_EMAIL)
    return false // not busy: the user may come back to this screen
  }
  const {refusals, submit} = useSubmit({check, send: openNextScreen})

  return (
    <FormScreen onBack={() => navigation.popTo(SCREEN_AUTH_SIGNIN_EMAIL)} refusals={refusals}>
      <FormHeading text="Hi there! What's your name?" testID="Landing Name Text" />
      <TextInput
        label="Name"
        value={name}
        onChange={edit}
        onSubmitEditing={submit}
        error={error}
        autoCapitalize="words"
        autoCorrect={false}
        returnKeyType="next"
        textContentType="name"
        accessibilityLabel="Name Input"
        testIdInput="Name Input"
        testIdError="Name Error"
      />
      <NextButton onPress={submit} containerStyle={styles.next} />
    </FormScreen>
  )
}

const styles = StyleSheet.create({next: {marginTop: 56}})

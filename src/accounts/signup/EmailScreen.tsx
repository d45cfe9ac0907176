import {useContext, useState} from 'react'
import {StyleSheet} from 'react-native'
import {signUp} from '#/accounts/session/signIn'
import {useNavigateToNextScreen} from '#/accounts/session/useNavigateToNextScreen'
import {
  ERROR_SIGNUP_VALIDATION,
  ERROR_TYPE_EMAIL_FORMAT_INVALID,
  ERROR_TYPE_INVALID_PASSWORD,
  ERROR_TYPE_SIGNUP_DEFAULT,
  ERROR_TYPE_SIGNUP_INVALID,
  isValidEmail,
  PLACEHOLDER_SIGNUP_EMAIL,
  PLACEHOLDER_SIGNUP_PASSWORD,
  validateInputs,
} from '#/accounts/session/validation'
import {removeSpaces} from '#/core/text'
import {ANALYTICS_ITEM_SELECTED_VALUES, EVENTS} from '#/data/analytics/events'
import {trackEvent, trackEvents} from '#/data/analytics/track'
import type {ScreenProps} from '#/data/screens'
import {SCREEN_SIGNUP_EMAIL, SCREEN_SIGNUP_NAME, SCREEN_SIGNUP_OPTIONAL_INFO} from '#/data/screens'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {EmailInput} from '#/design/form/EmailInput'
import {ErrorBanner} from '#/design/form/ErrorBanner'
import type {ErrorState} from '#/design/form/Field'
import {FormHeading} from '#/design/form/FormHeading'
import {FormScreen} from '#/design/form/FormScreen'
import {PasswordInput} from '#/design/form/PasswordInput'
import {useDisabledBackButton} from '#/design/form/useDisabledBackButton'
import {useErrorMessage} from '#/design/form/useErrorMessage'
import {useSubmit} from '#/design/form/useSubmit'
import {ToastContext} from '#/design/toasts/contexts'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {SignUpContext} from './contexts'
import {NextButton} from './NextButton'
import {Terms} from './Terms'

const EVENT_PROPERTIES = {screen_name: 'Getting Started'}

/** The user chooses a password, and the account is created. */
export function EmailScreen({navigation}: ScreenProps<typeof SCREEN_SIGNUP_EMAIL>) {
  const dispatch = useAppDispatch()
  const {showToastNotification} = useContext(ToastContext)
  const {navigateToNextScreen} = useNavigateToNextScreen()
  const {email: typedEmail, setEmail, name, password, setPassword} = useContext(SignUpContext)
  const email = typedEmail.trim().toLowerCase()
  const asksForDetails = useAppSelector(state => state.config.onboarding.optional_screen_display === true)
  const texts = {
    passwordHint: useErrorMessage(PLACEHOLDER_SIGNUP_PASSWORD),
    emailHint: useErrorMessage(PLACEHOLDER_SIGNUP_EMAIL),
    invalidPassword: useErrorMessage(ERROR_TYPE_INVALID_PASSWORD),
    invalidEmail: useErrorMessage(ERROR_TYPE_EMAIL_FORMAT_INVALID),
    refused: useErrorMessage(ERROR_TYPE_SIGNUP_INVALID),
    validation: useErrorMessage(ERROR_SIGNUP_VALIDATION),
    failed: useErrorMessage(ERROR_TYPE_SIGNUP_DEFAULT),
  }

  // The sign-in screen has asked for the address already, unless a link opened the sign-up directly.
  const [asksForEmail, setAsksForEmail] = useState(() => !isValidEmail(email))
  const [emailError, setEmailError] = useState<ErrorState>(false)
  const [passwordError, setPasswordError] = useState<ErrorState>(false)
  const [isRefused, setIsRefused] = useState(false)
  useCurrentScreen(SCREEN_SIGNUP_EMAIL)

  const showRefusal = (refused: boolean) => {
    setIsRefused(refused)
    setEmailError(refused)
    setPasswordError(refused)
  }
  const refuseEmail = () => {
    setAsksForEmail(true)
    setEmailError(texts.invalidEmail ?? false)
  }
  const refusePassword = () => setPasswordError(texts.invalidPassword ?? false)

  const editEmail = (text: string) => {
    setEmail(removeSpaces(text))
    if (isRefused) showRefusal(false)
    else if (isValidEmail(text)) setEmailError(false)
  }
  const editPassword = (text: string) => {
    // The sign-in strips white space too, so a password with spaces would never match.
    setPassword(removeSpaces(text))
    if (isRefused) showRefusal(false)
    else setPasswordError(false)
  }

  const check = () => validateInputs({email, password, isSignUp: true, handleEmailError: refuseEmail, handlePasswordError: refusePassword})
  const createAccount = async () => {
    showRefusal(false)
    trackEvents([
      {eventName: EVENTS.CREATE_ACCOUNT_SUBMITTED, props: EVENT_PROPERTIES},
      {
        eventName: EVENTS.ITEM_SELECTED,
        props: {object_label: 'Create Account', object_type: ANALYTICS_ITEM_SELECTED_VALUES.BUTTON, screen_name: 'Create Password'},
      },
    ])
    const result = await dispatch(signUp({attributes: {email, name}, password, username: email}))
    if (!('error' in result)) {
      trackEvent(EVENTS.CREATE_ACCOUNT_SUCCESS, {...EVENT_PROPERTIES, email_address: email})
      if (asksForDetails) navigation.navigate(SCREEN_SIGNUP_OPTIONAL_INFO)
      else navigateToNextScreen()
      return true
    }
    trackEvent(EVENTS.CREATE_ACCOUNT_FAILURE, {...EVENT_PROPERTIES, error_details: result.error})
    showFailure(result.error)
    return false
  }
  const {isBusy, refusals, submit} = useSubmit({check, send: createAccount})
  useDisabledBackButton(isBusy)

  const showFailure = (type: string) => {
    if (type === ERROR_TYPE_SIGNUP_INVALID) return showRefusal(true)
    if (type === ERROR_TYPE_INVALID_PASSWORD) return refusePassword()
    if (type === ERROR_TYPE_EMAIL_FORMAT_INVALID) return refuseEmail()
    const text = type === ERROR_SIGNUP_VALIDATION ? texts.validation : texts.failed
    showToastNotification({text: text ?? '', type: 'error', key: email})
  }

  return (
    <FormScreen onBack={() => !isBusy && navigation.popTo(SCREEN_SIGNUP_NAME)} refusals={refusals}>
      <FormHeading text="Let's set up your account." testID="Landing Email Text" />
      {isRefused && <ErrorBanner text={texts.refused} containerStyle={styles.banner} />}
      {asksForEmail && <EmailInput value={typedEmail} onChange={editEmail} error={emailError} hint={texts.emailHint} />}
      <PasswordInput
        value={password}
        onChange={editPassword}
        onSubmitEditing={submit}
        error={passwordError}
        errorStyle={styles.longError}
        placeholder={password ? undefined : texts.passwordHint}
        textContentType="newPassword"
        returnKeyType="done"
      />
      <Terms />
      <NextButton customTitle="Create Account" isSubmitting={isBusy} onPress={submit} containerStyle={styles.next} />
    </FormScreen>
  )
}

const styles = StyleSheet.create({
  banner: {marginBottom: -12},
  longError: {marginTop: 8, marginBottom: 0},
  next: {marginTop: 24},
})

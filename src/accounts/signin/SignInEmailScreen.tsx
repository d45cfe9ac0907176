import {useContext, useEffect, useEffectEvent, useState} from 'react'
import {submittedEmailFromDeletingAccountAlert} from '#/accounts/session/credentials'
import {useSignInOptionsText} from '#/accounts/session/onboardingTexts'
import {ERROR_TYPE_EMAIL_FORMAT_INVALID, isValidEmail, PLACEHOLDER_EMAIL, validateInputs} from '#/accounts/session/validation'
import {errorText, warn} from '#/core/logger/logger'
import {removeSpaces} from '#/core/text'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {LookupUserDeletionStatus, LookupUserStatus, lookUpAccount} from '#/data/api/identity'
import type {ScreenProps} from '#/data/screens'
import {SCREEN_AUTH_SIGNIN, SCREEN_AUTH_SIGNIN_EMAIL, SCREEN_AUTH_SIGNUP} from '#/data/screens'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {setShowTokenRefreshFailedMessage} from '#/data/store/slices/startup'
import {EmailInput} from '#/design/form/EmailInput'
import type {ErrorState} from '#/design/form/Field'
import {FormScreen} from '#/design/form/FormScreen'
import {SubmitButton} from '#/design/form/SubmitButton'
import {useErrorMessage} from '#/design/form/useErrorMessage'
import {useSubmit} from '#/design/form/useSubmit'
import {withBackground} from '#/design/widgets/withBackground'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {userPool} from '#/platform/userPool/userPool'
import {SignUpContext} from '../signup/contexts'
import {SignInHeading} from './SignInHeading'

const EVENT_PROPERTIES = {screen_name: SCREEN_AUTH_SIGNIN_EMAIL}

export const SignInEmailScreen = withBackground(SignInEmail)

function SignInEmail({navigation}: ScreenProps<typeof SCREEN_AUTH_SIGNIN_EMAIL>) {
  const dispatch = useAppDispatch()
  const {email, setEmail} = useContext(SignUpContext)
  const {toSignUpButtonText, toSignUpAccessibilityHint} = useSignInOptionsText()
  const hint = useErrorMessage(PLACEHOLDER_EMAIL)
  const invalidFormat = useErrorMessage(ERROR_TYPE_EMAIL_FORMAT_INVALID)
  const supportUrl = useAppSelector(state => state.config.support_url)
  const [error, setError] = useState<ErrorState>(false)
  useCurrentScreen(SCREEN_AUTH_SIGNIN_EMAIL)

  const edit = (text: string) => {
    setEmail(removeSpaces(text))
    if (error && isValidEmail(text)) setError(false)
  }

  const check = () => {
    // The user is signing in again, so drop the message that the session expired.
    dispatch(setShowTokenRefreshFailedMessage(false))
    return validateInputs({email, handleEmailError: () => setError(invalidFormat ?? true)})
  }
  const lookUp = async () => {
    setError(false)
    try {
      await userPool.signOut()
    } catch (failure) {
      warn('handleCreateAccount returned error on Auth signOut', {error: errorText(failure)})
    }
    const account = await lookUpAccount(email)
    // Don't navigate if the user has gone back meanwhile.
    return navigation.isFocused() && openNextScreen(account ?? {})
  }

  /** Opens the next screen or shows an error. Returns true if a screen was opened. */
  const openNextScreen = ({status, deletionStatus}: {status?: string; deletionStatus?: string}): boolean => {
    if (deletionStatus === LookupUserDeletionStatus.DELETING) {
      submittedEmailFromDeletingAccountAlert(supportUrl)
      trackEvent(EVENTS.SUBMITTED_EMAIL_FROM_DELETING_ACCOUNT, EVENT_PROPERTIES)
      return false
    }
    if (status === LookupUserStatus.OK) {
      trackEvent(EVENTS.CREATE_ACCOUNT_STARTED, EVENT_PROPERTIES)
      navigation.navigate(SCREEN_AUTH_SIGNUP)
      return true
    }
    if (status === LookupUserStatus.NATIVE) {
      trackEvent(EVENTS.LOGIN_STARTED, EVENT_PROPERTIES)
      navigation.navigate(SCREEN_AUTH_SIGNIN)
      return true
    }
    if (status === LookupUserStatus.FEDERATED) setError('This address signs in with Google, Apple or Amazon.')
    else {
      setError('Something went wrong.')
      warn('handleCreateAccount userStatus returned unhandled LookupUserStatus', {status})
    }
    return false
  }

  const form = useSubmit({check, send: lookUp})
  // The button stays busy until the next screen is open. Browsers have no `transitionEnd`, so also reset on focus.
  const resetBusy = useEffectEvent(form.stopWaiting)
  useEffect(() => {
    const unsubscribes = [navigation.addListener('transitionEnd', () => resetBusy()), navigation.addListener('focus', () => resetBusy())]
    return () => unsubscribes.forEach(unsubscribe => void unsubscribe())
  }, [navigation])

  return (
    <FormScreen onBack={() => navigation.pop()} refusals={form.refusals}>
      <SignInHeading />
      <EmailInput
        value={email}
        onChange={edit}
        error={error}
        hint={hint}
        // The response is about the address that was sent.
        editable={!form.isBusy}
        onSubmitEditing={form.submit}
        returnKeyType="next"
      />
      <SubmitButton form={form} title={toSignUpButtonText} accessibilityHint={toSignUpAccessibilityHint} testID="Create Account" />
    </FormScreen>
  )
}

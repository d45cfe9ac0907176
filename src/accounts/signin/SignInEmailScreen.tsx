import {useContext, useEffect, useState} from 'react'
import {Keyboard, StyleSheet} from 'react-native'
import {LookupUserDeletionStatus, LookupUserStatus, submittedEmailFromDeletingAccountAlert} from '#/accounts/session/credentials'
import {useSignInOptionsText} from '#/accounts/session/onboardingTexts'
import {ERROR_TYPE_EMAIL_FORMAT_INVALID, isValidEmail, PLACEHOLDER_EMAIL, validateInputs} from '#/accounts/session/validation'
import {EVENTS} from '#/core/analytics/events'
import {trackEvent} from '#/core/analytics/track'
import {errorText, warn} from '#/core/logger/logger'
import {removeSpaces} from '#/core/text'
import {lookUpAccount} from '#/data/api/identity'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {setShowTokenRefreshFailedMessage} from '#/data/store/slices/startup'
import {ButtonFilled} from '#/design/ButtonFilled'
import {withBackground} from '#/design/widgets/withBackground'
import type {ScreenProps} from '#/navigation/screens'
import {SCREEN_AUTH_SIGNIN, SCREEN_AUTH_SIGNIN_EMAIL, SCREEN_AUTH_SIGNUP} from '#/navigation/screens'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {userPool} from '#/platform/userPool/userPool'
import {EmailInput} from '../form/EmailInput'
import type {ErrorState} from '../form/Field'
import {FormScreen} from '../form/FormScreen'
import {useErrorMessage} from '../form/useErrorMessage'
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
  const [isProcessing, setIsProcessing] = useState(false)
  useCurrentScreen(SCREEN_AUTH_SIGNIN_EMAIL)

  // The button is at work until the next screen has taken over. A browser reports no end of a transition.
  useEffect(() => {
    const rest = () => setIsProcessing(false)
    const offs = [navigation.addListener('transitionEnd', rest), navigation.addListener('focus', rest)]
    return () => offs.forEach(off => void off())
  }, [navigation])

  const edit = (text: string) => {
    setEmail(removeSpaces(text))
    if (error && isValidEmail(text)) setError(false)
  }

  const lookUp = async () => {
    dispatch(setShowTokenRefreshFailedMessage(false))
    if (!validateInputs({email, handleEmailError: () => setError(invalidFormat ?? true)})) return
    Keyboard.dismiss()
    setError(false)
    setIsProcessing(true)
    try {
      await userPool.signOut()
    } catch (failure) {
      warn('handleCreateAccount returned error on Auth signOut', {error: errorText(failure)})
    }
    const account = await lookUpAccount(email)
    // Whoever has gone back meanwhile stays there.
    if (navigation.isFocused()) lead(account ?? {})
  }

  const lead = ({status, deletionStatus}: {status?: string; deletionStatus?: string}) => {
    if (deletionStatus === LookupUserDeletionStatus.DELETING) {
      submittedEmailFromDeletingAccountAlert(supportUrl)
      setIsProcessing(false)
      trackEvent(EVENTS.SUBMITTED_EMAIL_FROM_DELETING_ACCOUNT, EVENT_PROPERTIES)
      return
    }
    if (status === LookupUserStatus.OK) {
      trackEvent(EVENTS.CREATE_ACCOUNT_STARTED, EVENT_PROPERTIES)
      return navigation.navigate(SCREEN_AUTH_SIGNUP)
    }
    if (status === LookupUserStatus.NATIVE) {
      trackEvent(EVENTS.LOGIN_STARTED, EVENT_PROPERTIES)
      return navigation.navigate(SCREEN_AUTH_SIGNIN)
    }
    setIsProcessing(false)
    if (status === LookupUserStatus.FEDERATED) return setError('This address signs in with Google, Apple or Amazon.')
    setError('Something went wrong.')
    warn('handleCreateAccount userStatus returned unhandled LookupUserStatus', {status})
  }

  return (
    <FormScreen onBack={() => navigation.pop()}>
      <SignInHeading />
      <EmailInput
        value={email}
        onChange={edit}
        error={error}
        hint={hint}
        // The answer is about the address that was sent.
        editable={!isProcessing}
        onSubmitEditing={lookUp}
        returnKeyType="next"
      />
      <ButtonFilled
        title={isProcessing ? 'Processing' : toSignUpButtonText}
        onPress={lookUp}
        isProcessing={isProcessing}
        disabled={isProcessing}
        style={styles.button}
        accessible
        accessibilityLabel={toSignUpButtonText}
        accessibilityHint={toSignUpAccessibilityHint}
        testID="Create Account"
      />
    </FormScreen>
  )
}

const styles = StyleSheet.create({button: {marginTop: 56}})

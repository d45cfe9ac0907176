import {type ComponentRef, useContext, useRef} from 'react'
import {StyleSheet, type TextInput} from 'react-native'
import {ERROR_TYPE_SIGNIN, PLACEHOLDER_EMAIL, PLACEHOLDER_PASSWORD} from '#/accounts/session/validation'
import {ButtonFilled} from '#/design/ButtonFilled'
import {withBackground} from '#/design/widgets/withBackground'
import type {ScreenProps} from '#/navigation/screens'
import {SCREEN_AUTH_SIGNIN} from '#/navigation/screens'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {ButtonText} from '../form/ButtonText'
import {EmailInput} from '../form/EmailInput'
import {ErrorBanner} from '../form/ErrorBanner'
import {FormHeading} from '../form/FormHeading'
import {FormScreen} from '../form/FormScreen'
import {PasswordInput} from '../form/PasswordInput'
import {useErrorMessage} from '../form/useErrorMessage'
import {SignUpContext} from '../signup/contexts'
import {usePasswordSignIn} from './usePasswordSignIn'

export const SignInScreen = withBackground(SignIn)

function SignIn({navigation}: ScreenProps<typeof SCREEN_AUTH_SIGNIN>) {
  const {email, setEmail} = useContext(SignUpContext)
  const form = usePasswordSignIn({email, setEmail, screenName: SCREEN_AUTH_SIGNIN})
  const emailHint = useErrorMessage(PLACEHOLDER_EMAIL)
  const passwordHint = useErrorMessage(PLACEHOLDER_PASSWORD)
  const refusal = useErrorMessage(ERROR_TYPE_SIGNIN)
  const passwordField = useRef<ComponentRef<typeof TextInput>>(null)
  useCurrentScreen(SCREEN_AUTH_SIGNIN)

  return (
    <FormScreen onBack={() => !form.isBusy && navigation.pop()}>
      <FormHeading text="Log In" />
      {form.isRefused && <ErrorBanner text={refusal} containerStyle={styles.banner} />}
      <EmailInput
        value={email}
        onChange={form.editEmail}
        onSubmitEditing={() => passwordField.current?.focus()}
        submitBehavior="submit"
        error={form.emailError}
        hint={emailHint}
        returnKeyType="next"
      />
      <PasswordInput
        value={form.password}
        onChange={form.editPassword}
        onSubmitEditing={form.submit}
        passwordRef={passwordField}
        error={form.passwordError}
        placeholder={form.password ? undefined : passwordHint}
        textContentType="password"
        returnKeyType="done"
      />
      <ButtonFilled
        title={form.isBusy ? 'Processing' : 'Log In'}
        onPress={form.submit}
        isProcessing={form.isBusy}
        disabled={form.isBusy}
        style={styles.button}
        accessible
        accessibilityLabel="Log In"
        accessibilityHint="Submit log in form"
        testID="loginSubmit"
      />
      <ButtonText
        title="Forgot Password?"
        onPress={form.resetForgottenPassword}
        textStyle="buttonLargeWhite"
        accessibilityLabel="Forgot Password"
        accessibilityHint="Handle forgotten password"
        testID="Forgot Password"
        style={styles.forgotten}
      />
    </FormScreen>
  )
}

const styles = StyleSheet.create({
  banner: {marginBottom: -12},
  button: {marginTop: 56},
  forgotten: {marginTop: 12},
})

import {type ComponentRef, type ReactNode, useRef} from 'react'
import {StyleSheet, type TextInput} from 'react-native'
import {ERROR_TYPE_SIGNIN, PLACEHOLDER_EMAIL, PLACEHOLDER_PASSWORD} from '#/accounts/session/validation'
import {ButtonText} from '#/design/form/ButtonText'
import {EmailInput} from '#/design/form/EmailInput'
import {ErrorBanner} from '#/design/form/ErrorBanner'
import {PasswordInput} from '#/design/form/PasswordInput'
import {useErrorMessage} from '#/design/form/useErrorMessage'
import type {PasswordSignInForm} from './usePasswordSignIn'

type PasswordFormProps = {
  form: PasswordSignInForm
  /** Makes the e-mail address read-only. */
  isEmailFixed?: boolean
  forgotPassword?: string
  forgotPasswordHint?: string
  /** The submit button, and others. */
  children: ReactNode
}

/** The fields of every screen on which the user signs in with a password. */
export function PasswordForm({
  form,
  isEmailFixed = false,
  forgotPassword = 'Forgot Password?',
  forgotPasswordHint = 'Handle forgotten password',
  children,
}: PasswordFormProps) {
  const emailHint = useErrorMessage(PLACEHOLDER_EMAIL)
  const passwordHint = useErrorMessage(PLACEHOLDER_PASSWORD)
  const refusal = useErrorMessage(ERROR_TYPE_SIGNIN)
  const passwordField = useRef<ComponentRef<typeof TextInput>>(null)
  return (
    <>
      {form.isRefused && <ErrorBanner text={refusal} containerStyle={styles.banner} />}
      <EmailInput
        value={form.email}
        onChange={form.editEmail}
        onSubmitEditing={() => passwordField.current?.focus()}
        error={form.emailError}
        hint={emailHint}
        editable={!isEmailFixed}
        testIdInput={isEmailFixed ? 'Existing Account Email' : undefined}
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
      {children}
      <ButtonText
        title={forgotPassword}
        onPress={form.resetForgottenPassword}
        textStyle="buttonLargeWhite"
        accessibilityLabel="Forgot Password"
        accessibilityHint={forgotPasswordHint}
        testID="Forgot Password"
        style={styles.forgotten}
      />
    </>
  )
}

const styles = StyleSheet.create({
  banner: {marginBottom: -12},
  forgotten: {marginTop: 12},
})

import {SubmitButton} from '#/design/form/SubmitButton'
import type {PasswordSignInForm} from './usePasswordSignIn'

export const LogInButton = ({form, busyTitle}: {form: PasswordSignInForm; busyTitle: string}) => (
  <SubmitButton form={form} title="Log In" busyTitle={busyTitle} accessibilityHint="Submit log in form" testID="loginSubmit" />
)

import {StyleSheet} from 'react-native'
import {ButtonFilled} from '#/design/ButtonFilled'
import type {PasswordSignInForm} from './usePasswordSignIn'

export const LogInButton = ({form, busyTitle}: {form: PasswordSignInForm; busyTitle: string}) => (
  <ButtonFilled
    title={form.isBusy ? busyTitle : 'Log In'}
    onPress={form.submit}
    isProcessing={form.isBusy}
    disabled={form.isBusy}
    style={styles.button}
    accessible
    accessibilityLabel="Log In"
    accessibilityHint="Submit log in form"
    testID="loginSubmit"
  />
)

const styles = StyleSheet.create({button: {marginTop: 56}})

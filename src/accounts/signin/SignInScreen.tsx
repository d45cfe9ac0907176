import {useContext} from 'react'
import {useNavigateToNextScreen} from '#/accounts/session/useNavigateToNextScreen'
import {ANALYTICS_ITEM_SELECTED_VALUES, EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import type {ScreenProps} from '#/data/screens'
import {SCREEN_AUTH_SIGNIN} from '#/data/screens'
import {FormHeading} from '#/design/form/FormHeading'
import {FormScreen} from '#/design/form/FormScreen'
import {withBackground} from '#/design/widgets/withBackground'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {SignUpContext} from '../signup/contexts'
import {LogInButton} from './LogInButton'
import {PasswordForm} from './PasswordForm'
import {usePasswordSignIn} from './usePasswordSignIn'

const SCREEN = {screen_name: SCREEN_AUTH_SIGNIN}
const PASSWORD_LINK = {object_type: ANALYTICS_ITEM_SELECTED_VALUES.TEXT_LINK, screen_name: 'Password'}

export const SignInScreen = withBackground(SignIn)

function SignIn({navigation}: ScreenProps<typeof SCREEN_AUTH_SIGNIN>) {
  const {email, setEmail} = useContext(SignUpContext)
  const {navigateToNextScreen} = useNavigateToNextScreen()
  const form = usePasswordSignIn({
    email,
    setEmail,
    screenName: SCREEN_AUTH_SIGNIN,
    onSubmit() {
      trackEvent(EVENTS.LOGIN_SUBMITTED, SCREEN)
      trackEvent(EVENTS.ITEM_SELECTED, {object_label: 'Login', ...PASSWORD_LINK})
    },
    onForgotten: () => trackEvent(EVENTS.ITEM_SELECTED, {object_label: 'Forgot Password', ...PASSWORD_LINK}),
    onSignedIn(username) {
      trackEvent(EVENTS.LOGIN_AUTH_SUCCESS, {...SCREEN, email_address: username})
      navigateToNextScreen()
    },
  })
  useCurrentScreen(SCREEN_AUTH_SIGNIN)

  return (
    <FormScreen onBack={() => !form.isBusy && navigation.pop()} refusals={form.refusals}>
      <FormHeading text="Log In" />
      <PasswordForm form={form}>
        <LogInButton form={form} busyTitle="Processing" />
      </PasswordForm>
    </FormScreen>
  )
}

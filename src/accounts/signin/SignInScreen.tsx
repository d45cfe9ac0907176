import {useContext} from 'react'
import {useThirdPartyDisplayName} from '#/accounts/session/onboardingTexts'
import {useNavigateToNextScreen} from '#/accounts/session/useNavigateToNextScreen'
import {ThirdPartyError} from '#/catalogue/ThirdPartyError'
import {ANALYTICS_ITEM_SELECTED_VALUES, EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import type {ScreenProps} from '#/data/screens'
import {SCREEN_AUTH_SIGNIN} from '#/data/screens'
import {FormHeading} from '#/design/form/FormHeading'
import {FormScreen} from '#/design/form/FormScreen'
import {SubmitButton} from '#/design/form/SubmitButton'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {withBackground} from '#/design/widgets/withBackground'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {AccountHeading} from '../linking/AccountHeading'
import {useLinkBrimolaAccountText} from '../linking/linkTexts'
import {SignUpContext} from '../signup/contexts'
import {LogInButton} from './LogInButton'
import {PasswordForm} from './PasswordForm'
import {useAccountLink} from './useAccountLink'
import {usePasswordSignIn} from './usePasswordSignIn'

type SignInProps = ScreenProps<typeof SCREEN_AUTH_SIGNIN>

const SCREEN = {screen_name: SCREEN_AUTH_SIGNIN}
const PASSWORD_LINK = {object_type: ANALYTICS_ITEM_SELECTED_VALUES.TEXT_LINK, screen_name: 'Password'}

/** Signs in with a password. With parameters, the account is then linked to the provider that the user has logged in with. */
export const SignInScreen = withBackground(({navigation, route: {params}}: SignInProps) => {
  useCurrentScreen(SCREEN_AUTH_SIGNIN)
  return params ? <LinkBrimolaAccount navigation={navigation} {...params} /> : <LogIn navigation={navigation} />
})

function useSignInForm(onSignedIn: () => void) {
  const {email, setEmail} = useContext(SignUpContext)
  return usePasswordSignIn({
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
      onSignedIn()
    },
  })
}

function LogIn({navigation}: Pick<SignInProps, 'navigation'>) {
  const {navigateToNextScreen} = useNavigateToNextScreen()
  const form = useSignInForm(navigateToNextScreen)
  return (
    <FormScreen onBack={() => !form.isBusy && navigation.pop()} refusals={form.refusals}>
      <FormHeading text="Log In" />
      <PasswordForm form={form}>
        <LogInButton form={form} busyTitle="Processing" />
      </PasswordForm>
    </FormScreen>
  )
}

type LinkProps = Pick<SignInProps, 'navigation'> & NonNullable<SignInProps['route']['params']>

function LinkBrimolaAccount({navigation, provider, providerTokenParam}: LinkProps) {
  const texts = useLinkBrimolaAccountText()
  const name = useThirdPartyDisplayName(provider)
  const {link, failure} = useAccountLink({navigation, provider, identityToken: providerTokenParam})
  const form = useSignInForm(() => void link())

  if (failure) return <ThirdPartyError {...failure} />
  const [beforeName, afterName, ...others] = texts.bodyParts
  const hasName = afterName !== undefined && others.length === 0
  return (
    <FormScreen onBack={() => !form.isBusy && navigation.pop()} refusals={form.refusals}>
      <AccountHeading text={texts.linkBrimolaHeader} testID="Logged In Header" />
      {hasName ? (
        <Text textStyle="body20">
          {beforeName}
          <Text textStyle="heading20" style={{color: colors.HawkesBlue}}>
            {name}
          </Text>
          {afterName}
        </Text>
      ) : (
        <Text textStyle="body20">{texts.bodyFallback}</Text>
      )}
      <PasswordForm form={form} forgotPassword={texts.linkBrimolaForgotPassword} forgotPasswordHint={texts.linkBrimolaForgotPasswordAccessibilityHint}>
        <SubmitButton form={form} title={texts.linkBrimolaLogIn} accessibilityHint={texts.linkBrimolaLogInAccessibilityHint} testID="loginSubmit" />
      </PasswordForm>
    </FormScreen>
  )
}

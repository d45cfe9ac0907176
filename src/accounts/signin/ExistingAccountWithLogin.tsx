import {useState} from 'react'
import {StyleSheet} from 'react-native'
import {useExistingAccountFoundText} from '#/accounts/session/onboardingTexts'
import {useNavigateToNextScreen} from '#/accounts/session/useNavigateToNextScreen'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {SCREEN_3P_EXISTING_ACCOUNT_WITH_LOGIN, SCREEN_AUTH, type ScreenProps} from '#/data/screens'
import {FormScreen} from '#/design/form/FormScreen'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {DEFAULT_FONT} from '#/design/tokens/fonts'
import {withBackground} from '#/design/widgets/withBackground'
import {AccountHeading} from '../linking/AccountHeading'
import {useScreenName} from '../useScreenName'
import {LogInButton} from './LogInButton'
import {PasswordForm} from './PasswordForm'
import {usePasswordSignIn} from './usePasswordSignIn'

/** The provider's e-mail address already has an account, and linking is disabled: the user signs in with the password. */
export const ExistingAccountWithLogin = withBackground(({navigation, route}: ScreenProps<typeof SCREEN_3P_EXISTING_ACCOUNT_WITH_LOGIN>) => {
  const {newCustomersOnlyText} = useExistingAccountFoundText()
  const {navigateToNextScreen} = useNavigateToNextScreen()
  const [email, setEmail] = useState(route.params?.emailFromToken ?? '')
  const screenName = useScreenName(SCREEN_AUTH, SCREEN_3P_EXISTING_ACCOUNT_WITH_LOGIN)
  const form = usePasswordSignIn({
    email,
    setEmail,
    screenName,
    onSubmit: () => trackEvent(EVENTS.LOGIN_SUBMITTED, {screen_name: screenName}),
    onSignedIn(username) {
      trackEvent(EVENTS.LOGIN_AUTH_SUCCESS, {screen_name: screenName, email_address: username})
      navigateToNextScreen()
    },
  })

  return (
    <FormScreen onBack={() => !form.isBusy && navigation.pop()} refusals={form.refusals}>
      <AccountHeading text="Existing Account Found" />
      <Text textStyle="body16" style={styles.warning}>
        {newCustomersOnlyText}
      </Text>
      <PasswordForm form={form}>
        <LogInButton form={form} busyTitle="In Progress" />
      </PasswordForm>
    </FormScreen>
  )
})

const styles = StyleSheet.create({warning: {color: colors.Error, fontFamily: DEFAULT_FONT.FONT_700}})

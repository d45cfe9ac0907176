import {useContext, useEffect, useEffectEvent} from 'react'
import {StyleSheet} from 'react-native'
import {useExistingAccountFoundText} from '#/accounts/session/onboardingTexts'
import {ThirdPartyError} from '#/catalogue/ThirdPartyError'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {SCREEN_3P_EXISTING_ACCOUNT, SCREEN_AUTH, type ScreenProps} from '#/data/screens'
import {FormScreen} from '#/design/form/FormScreen'
import {LargeButton} from '#/design/LargeButton'
import {Text} from '#/design/Text'
import {withBackground} from '#/design/widgets/withBackground'
import {AccountHeading} from '../linking/AccountHeading'
import {SignUpContext} from '../signup/contexts'
import {useScreenName} from '../useScreenName'
import {PasswordForm} from './PasswordForm'
import {resetToSignInOptions} from './providerExchange'
import {useAccountLink} from './useAccountLink'
import {usePasswordSignIn} from './usePasswordSignIn'

/** The provider's e-mail address already has an account: the user enters its password, and the provider is linked to it. */
export const ExistingAccountFoundScreen = withBackground(({navigation, route}: ScreenProps<typeof SCREEN_3P_EXISTING_ACCOUNT>) => {
  const {thirdPartyNameParam: provider, providerTokenParam} = route.params
  const texts = useExistingAccountFoundText(provider)
  const {email, setEmail} = useContext(SignUpContext)
  const {link, failure} = useAccountLink({navigation, provider, identityToken: providerTokenParam})
  const screenName = useScreenName(SCREEN_AUTH, SCREEN_3P_EXISTING_ACCOUNT)

  const onSignedIn = (username: string) =>
    void link(() => trackEvent(EVENTS.LOGIN_AUTH_SUCCESS, {screen_name: SCREEN_3P_EXISTING_ACCOUNT, email_address: username, login_method: provider}))
  const form = usePasswordSignIn({email, setEmail, screenName, onSignedIn})
  const goBack = () => !form.isBusy && resetToSignInOptions(navigation, {params: {shouldSetLoginEmailPlaceholder: true}})

  const clearEmail = useEffectEvent(() => setEmail(''))
  useEffect(() => () => clearEmail(), [])

  if (failure) return <ThirdPartyError {...failure} />
  return (
    <FormScreen onBack={goBack} refusals={form.refusals}>
      <AccountHeading text={texts.headerExistingAccountText} testID="Existing Account Header Text" />
      <Text textStyle="linkProviderText" testID="Existing Account CTA">
        {texts.continueWith}
      </Text>
      <Text textStyle="linkProviderSubText" style={styles.subText} testID="Existing Account Sub Text">
        {texts.existingAccountLinkBodySub}
      </Text>
      <PasswordForm form={form} isEmailFixed>
        <LargeButton
          title={form.isBusy ? 'Processing' : texts.affirmative}
          onPress={form.submit}
          isProcessing={form.isBusy}
          style={styles.link}
          name={texts.affirmative}
          hint={texts.affirmativeAccessibilityHint}
          testID="Link Account Affirmative"
        />
        <LargeButton
          isOutlined
          title={texts.negative}
          onPress={goBack}
          style={styles.back}
          hint={texts.negativeAccessibilityHint}
          testID="Link Account Negative"
        />
      </PasswordForm>
    </FormScreen>
  )
})

const styles = StyleSheet.create({subText: {marginTop: 12}, link: {marginTop: 56}, back: {marginTop: 16}})

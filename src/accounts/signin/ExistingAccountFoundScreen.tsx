import {useContext, useEffect, useEffectEvent, useState} from 'react'
import {StyleSheet} from 'react-native'
import {saveLastLoginMessage} from '#/accounts/session/lastLogin'
import {onLinkAccountHandler} from '#/accounts/session/linking'
import {LinkStatus, useExistingAccountFoundText, useLoadingScreenText} from '#/accounts/session/onboardingTexts'
import {signOut} from '#/accounts/session/signOut'
import {useNavigateToNextScreen} from '#/accounts/session/useNavigateToNextScreen'
import {ThirdPartyError} from '#/catalogue/ThirdPartyError'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {SCREEN_3P_ACCOUNT_LINK_SUCCESS, SCREEN_3P_EXISTING_ACCOUNT, SCREEN_3P_RETURN_TO_LOGIN, SCREEN_AUTH, type ScreenProps} from '#/data/screens'
import {useAppDispatch} from '#/data/store/hooks'
import {FormScreen} from '#/design/form/FormScreen'
import {LargeButton} from '#/design/LargeButton'
import {Text} from '#/design/Text'
import {withBackground} from '#/design/widgets/withBackground'
import {AccountHeading} from '../linking/AccountHeading'
import {SignUpContext} from '../signup/contexts'
import {useScreenName} from '../useScreenName'
import {PasswordForm} from './PasswordForm'
import {resetToSignInOptions} from './providerExchange'
import {usePasswordSignIn} from './usePasswordSignIn'

type Failure = {alreadyExists: boolean}

/** The provider's e-mail address already has an account: the user enters its password, and the provider is linked to it. */
export const ExistingAccountFoundScreen = withBackground(({navigation, route}: ScreenProps<typeof SCREEN_3P_EXISTING_ACCOUNT>) => {
  const {thirdPartyNameParam: provider, providerTokenParam} = route.params
  const dispatch = useAppDispatch()
  const texts = useExistingAccountFoundText(provider)
  const {email, setEmail} = useContext(SignUpContext)
  const {navigateToNextScreen} = useNavigateToNextScreen()
  const [failure, setFailure] = useState<Failure>()
  const screenName = useScreenName(SCREEN_AUTH, SCREEN_3P_EXISTING_ACCOUNT)

  const link = async (username: string) => {
    const outcome = await dispatch(onLinkAccountHandler({identityToken: providerTokenParam, linkedProvider: provider}))
    if (outcome && 'linkedProvider' in outcome) {
      // Otherwise this session would stay signed in behind the sign-in options.
      await signOut(dispatch)
      return navigation.replace(SCREEN_3P_RETURN_TO_LOGIN, {currentLinkedProvider: outcome.linkedProvider})
    }
    if (!outcome || outcome.status === LinkStatus.ALREADY_LINKED_TO_OTHER) return setFailure({alreadyExists: outcome !== null})
    await saveLastLoginMessage({thirdPartyNameParam: provider})
    trackEvent(EVENTS.LOGIN_AUTH_SUCCESS, {screen_name: SCREEN_3P_EXISTING_ACCOUNT, email_address: username, login_method: provider})
    navigation.navigate(SCREEN_3P_ACCOUNT_LINK_SUCCESS, {provider})
  }

  const form = usePasswordSignIn({email, setEmail, screenName, onSignedIn: username => void link(username)})
  const goBack = () => !form.isBusy && resetToSignInOptions(navigation, {params: {shouldSetLoginEmailPlaceholder: true}})

  const clearEmail = useEffectEvent(() => setEmail(''))
  const errorTexts = useLoadingScreenText(provider)
  useEffect(() => () => clearEmail(), [])

  if (failure) return <ThirdPartyError texts={errorTexts} onReturnCallback={navigateToNextScreen} {...failure} />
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

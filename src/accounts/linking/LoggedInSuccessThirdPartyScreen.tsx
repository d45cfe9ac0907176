import {StyleSheet, View} from 'react-native'
import {useThirdPartyDisplayName} from '#/accounts/session/onboardingTexts'
import {signOut} from '#/accounts/session/signOut'
import {useNavigateToNextScreen} from '#/accounts/session/useNavigateToNextScreen'
import {SCREEN_3P_LOGGED_IN_SUCCESS_THIRD_PARTY, SCREEN_AUTH_SIGNIN, type ScreenProps} from '#/data/screens'
import {useAppDispatch} from '#/data/store/hooks'
import {FormScreen} from '#/design/form/FormScreen'
import {LargeButton} from '#/design/LargeButton'
import {Text} from '#/design/Text'
import {withBackground} from '#/design/widgets/withBackground'
import {resetToSignInOptions} from '../signin/providerExchange'
import {useScreenName} from '../useScreenName'
import {AccountHeading} from './AccountHeading'
import {AccountSuccessWithProvider} from './AccountSuccessWithProvider'
import {useLoggedInSuccessThirdPartyText} from './linkTexts'

/** The user has logged in with a provider, and can link an existing account to it. */
export const LoggedInSuccessThirdPartyScreen = withBackground(({navigation, route: {params}}: ScreenProps<typeof SCREEN_3P_LOGGED_IN_SUCCESS_THIRD_PARTY>) => {
  const dispatch = useAppDispatch()
  const texts = useLoggedInSuccessThirdPartyText()
  const name = useThirdPartyDisplayName(params.provider)
  const {navigateToNextScreen} = useNavigateToNextScreen()
  useScreenName(SCREEN_3P_LOGGED_IN_SUCCESS_THIRD_PARTY)

  const goBack = async () => {
    // Otherwise this session would stay signed in behind the sign-in options.
    await signOut(dispatch)
    resetToSignInOptions(navigation)
  }
  const link = () => navigation.navigate(SCREEN_AUTH_SIGNIN, {previousScreen: SCREEN_3P_LOGGED_IN_SUCCESS_THIRD_PARTY, ...params})

  return (
    <FormScreen onBack={() => void goBack()}>
      <AccountHeading text={texts.headerText} testID="Logged In Header" />
      <Text textStyle="linkProviderText">
        {texts.bodyText}
        {name}
      </Text>
      <View style={styles.account}>
        <AccountSuccessWithProvider provider={params.provider} />
      </View>
      <LargeButton title={texts.continueButtonText} onPress={navigateToNextScreen} hint={texts.continueButtonAccessibilityHint} testID="Continue Button" />
      <Text textStyle="linkProviderText" style={styles.separator}>
        {texts.buttonSeperatorText}
      </Text>
      <LargeButton isOutlined title={texts.linkButtonText} onPress={link} hint={texts.linkButtonAccessibilityHint} testID="Link Button" />
    </FormScreen>
  )
})

const styles = StyleSheet.create({
  account: {alignItems: 'center', marginVertical: 64},
  separator: {textAlign: 'center', marginVertical: 16},
})

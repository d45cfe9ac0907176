import {federatedAnd3pMapping, useReturnToLoginText} from '#/accounts/session/onboardingTexts'
import {SCREEN_3P_RETURN_TO_LOGIN, SCREEN_AUTH, type ScreenProps} from '#/data/screens'
import {FormScreen} from '#/design/form/FormScreen'
import {LargeButton} from '#/design/LargeButton'
import {Text} from '#/design/Text'
import {withBackground} from '#/design/widgets/withBackground'
import {resetToSignInOptions} from '../signin/providerExchange'
import {useScreenName} from '../useScreenName'
import {AccountHeading} from './AccountHeading'

/** Shown when the account is already linked to another provider. */
export const ReturnToLoginScreen = withBackground(({navigation, route}: ScreenProps<typeof SCREEN_3P_RETURN_TO_LOGIN>) => {
  const {currentLinkedProvider} = route.params
  const texts = useReturnToLoginText(federatedAnd3pMapping[currentLinkedProvider] ?? currentLinkedProvider)
  useScreenName(SCREEN_AUTH, SCREEN_3P_RETURN_TO_LOGIN)
  const goBack = () => resetToSignInOptions(navigation)

  return (
    <FormScreen onBack={goBack}>
      <AccountHeading text={texts.headerReturnToLogIn} testID="Return to Log In Header" />
      <Text textStyle="linkProviderText">{texts.bodyReturnToLoginMessage}</Text>
      <LargeButton
        title={texts.affirmative}
        onPress={goBack}
        style={{marginTop: 40}}
        hint={texts.affirmativeAccessibilityHint}
        testID="Return to Log In Button"
      />
    </FormScreen>
  )
})

import {StyleSheet, View} from 'react-native'
import {useAccountLinkSuccessText} from '#/accounts/session/onboardingTexts'
import {useNavigateToNextScreen} from '#/accounts/session/useNavigateToNextScreen'
import {SCREEN_3P_ACCOUNT_LINK_SUCCESS, SCREEN_AUTH, type ScreenProps} from '#/data/screens'
import {FormScreen} from '#/design/form/FormScreen'
import {useDisabledBackButton} from '#/design/form/useDisabledBackButton'
import {LargeButton} from '#/design/LargeButton'
import {Text} from '#/design/Text'
import {withBackground} from '#/design/widgets/withBackground'
import {useScreenName} from '../useScreenName'
import {AccountHeading} from './AccountHeading'
import {AccountSuccessWithProvider} from './AccountSuccessWithProvider'
import {LinkIcon} from './icons'

/** Confirms that the provider is linked. Its only button finishes the sign-in. */
export const AccountLinkSuccessScreen = withBackground(({route}: ScreenProps<typeof SCREEN_3P_ACCOUNT_LINK_SUCCESS>) => {
  const {provider} = route.params
  const texts = useAccountLinkSuccessText(provider)
  const {navigateToNextScreen} = useNavigateToNextScreen()
  useScreenName(SCREEN_AUTH, SCREEN_3P_ACCOUNT_LINK_SUCCESS)
  useDisabledBackButton(true)

  return (
    <FormScreen>
      <AccountHeading text={texts.headerLinkSuccess} testID="Account Link Success Header" />
      <Text textStyle="linkProviderText">{texts.linkedSuccessMessage}</Text>
      <View style={styles.accounts}>
        <AccountSuccessWithProvider provider={provider} />
        <LinkIcon />
        <AccountSuccessWithProvider />
      </View>
      <LargeButton title={texts.buttonText} onPress={navigateToNextScreen} hint={texts.buttonAccessibilityHint} testID="Continue Button" />
    </FormScreen>
  )
})

const styles = StyleSheet.create({
  accounts: {flexDirection: 'row', alignItems: 'center', justifyContent: 'center', marginVertical: 64},
})

import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import type {ThirdPartyName} from '#/accounts/session/onboardingTexts'
import {getDisplayGender} from '#/accounts/signup/pickers/values'
import {capitalize} from '#/core/text'
import {SCREEN_SETTINGS_DELETE_ACCOUNT, SCREEN_SETTINGS_MY_ACCOUNT} from '#/data/screens'
import {useAppSelector} from '#/data/store/hooks'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {LinkedAccounts} from './linking/LinkedAccounts'
import {LinkSuccessOverlay} from './linking/LinkSuccessOverlay'
import {Divider} from './rows/Divider'
import {LinkRow} from './rows/LinkRow'
import {SettingsPage} from './SettingsPage'

/** The user's profile, linked accounts, and the link to delete the account. */
export function MyAccountScreen() {
  const {navigate, goBack} = useBrimolaNavigation()
  const [newProvider, setNewProvider] = useState<ThirdPartyName>()
  useCurrentScreen(SCREEN_SETTINGS_MY_ACCOUNT)
  return (
    <View style={styles.screen}>
      <SettingsPage back={goBack}>
        <Profile />
        <Divider />
        <LinkedAccounts onLinked={setNewProvider} />
        <Divider />
        <LinkRow
          heading="Delete Account"
          onPress={() => navigate(SCREEN_SETTINGS_DELETE_ACCOUNT)}
          accessibilityLabel="Delete Account"
          testID="delete-account"
        />
      </SettingsPage>
      {newProvider && <LinkSuccessOverlay provider={newProvider} onClose={() => setNewProvider(undefined)} />}
    </View>
  )
}

function Profile() {
  const user = useAppSelector(state => state.settings.user)
  const gender = useAppSelector(state => getDisplayGender(state.config.onboarding.gender_options, state.settings.user?.gender))
  return (
    <>
      <Text textStyle="heading28" accessibilityRole={AccessibilityRole.HEADER} testID="account-name">
        {capitalize(user?.name)}
      </Text>
      {user?.birthdate && <Text textStyle="body16" style={styles.fact}>{`Date Of Birth: ${user.birthdate}`}</Text>}
      {gender && <Text textStyle="body16" style={styles.fact}>{`Gender: ${gender}`}</Text>}
      <Divider />
      <Text textStyle="body16" testID="account-email">{`Email: ${user?.email ?? ''}`}</Text>
      <Text textStyle="body16" style={styles.fact} testID="account-password">
        Password: ***********
      </Text>
    </>
  )
}

const styles = StyleSheet.create({screen: {flex: 1}, fact: {marginTop: 8}})

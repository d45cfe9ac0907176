/*
 * Builds the link parts of the settings page: support and log-out rows, and a list of legal pages,
 * consent screens and the app version. Titles and addresses of the legal links come from the
 * remote configuration in the store, with the bundled defaults behind them. Signing out runs as a
 * promise that is handed to the parent, which shows the progress, while a failed result is
 * reported here as a toast.
 */
import {type ComponentProps, useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {signOut} from '#/accounts/session/signOut'
import {defaultConfig} from '#/core/config/defaults'
import {showConsentPage} from '#/core/consent/consent'
import {deviceInfo} from '#/core/deviceInfo'
import {openUrl} from '#/core/openUrl'
import {SCREEN_SETTINGS_AD_CONSENT} from '#/data/screens'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {AccessibilityHints, AccessibilityRole} from '#/design/accessibility/vocabulary'
import {logoutAlert} from '#/design/alerts'
import {Logout} from '#/design/icons/app/Logout'
import {Support} from '#/design/icons/app/Support'
import {TouchableText} from '#/design/primitives/TouchableText'
import {Text} from '#/design/Text'
import {ToastContext} from '#/design/toasts/contexts'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {IconButton} from '../rows/IconButton'
import {trackTextLink} from '../textLinks'

type SupportAndLogOutProps = {
  /** Shows a spinner until the promise settles. */
  waitFor: (work: Promise<unknown>) => void
}

export function SupportAndLogOut({waitFor}: SupportAndLogOutProps) {
  const dispatch = useAppDispatch()
  const {showToastNotification} = useContext(ToastContext)
  const supportUrl = useAppSelector(state => state.config.support_url)

  const openSupport = () => {
    trackTextLink('Support')
    openUrl(supportUrl)
  }
  // A falsy result from signOut means failure and shows the toast. On success nothing more happens
  // here.
  const runSignOut = async () => {
    if (!(await signOut(dispatch))) showToastNotification({type: 'error', text: 'Something went wrong.', key: 'log-out'})
  }
  // The press is tracked before the alert opens. Sign-out starts inside the alert callback, so
  // waitFor receives a promise that is already running and no spinner appears while the alert is
  // open.
  const logOut = () => {
    trackTextLink('Log out')
    logoutAlert(() => waitFor(runSignOut()))
  }
  return (
    <>
      <IconButton
        Icon={Support}
        label="Support"
        onPress={openSupport}
        accessibilityRole={AccessibilityRole.LINK}
        accessibilityHint={AccessibilityHints.SUPPORT}
      />
      <IconButton Icon={Logout} label="Log Out" onPress={logOut} accessibilityRole={AccessibilityRole.BUTTON} accessibilityHint={AccessibilityHints.LOG_OUT} />
    </>
  )
}

/**
 * The spread comes last, so a caller can replace the container style.
 */
const TextLink = (link: ComponentProps<typeof TouchableText>) => <TouchableText containerStyle={styles.link} {...link} />

/**
 * Each name must have a matching _button and _url entry in the configuration, because PageLink
 * builds both keys from it: "privacy_policy" reads privacy_policy_button and privacy_policy_url.
 */
type PageName = 'privacy_policy' | 'terms_of_service' | 'third_party_software' | 'accessibility'

/** A link to a web page. The remote configuration can change its title and URL. */
function PageLink({page, hint}: {page: PageName; hint: string}) {
  // With || an empty string falls back to the default as well, so a blank remote title can't leave
  // an invisible link. Title and URL fall back independently.
  const text = useAppSelector(state => state.config[`${page}_button`]) || defaultConfig[`${page}_button`]
  const address = useAppSelector(state => state.config[`${page}_url`]) || defaultConfig[`${page}_url`]
  return <TextLink text={text} onPress={() => openUrl(address)} accessibilityRole={AccessibilityRole.LINK} accessibilityHint={hint} />
}

export function LegalLinks() {
  const {navigate} = useBrimolaNavigation()
  // Only the title may be empty here: the ad_consent object itself must exist in the state, or the
  // selector throws. The same holds for cookie_consent below.
  const adConsent = useAppSelector(state => state.config.ad_consent.title) || defaultConfig.ad_consent.title
  const cookieConsent = useAppSelector(state => state.config.cookie_consent.button_text) || defaultConfig.cookie_consent.button_text
  return (
    <View style={styles.links}>
      <PageLink page="privacy_policy" hint={AccessibilityHints.PRIVACY_POLICY} />
      <PageLink page="terms_of_service" hint={AccessibilityHints.TERMS_OF_SERVICE} />
      <PageLink page="third_party_software" hint={AccessibilityHints.THIRD_PARTY_SOFTWARE} />
      <TextLink text={adConsent} onPress={() => navigate(SCREEN_SETTINGS_AD_CONSENT)} />
      <TextLink text={cookieConsent} onPress={showConsentPage} accessibilityHint={AccessibilityHints.PRIVACY_PREFERENCES} />
      <PageLink page="accessibility" hint={AccessibilityHints.ACCESSIBILITY} />
      <Text textStyle="bodyMuted12" style={styles.version} maxFontSizeMultiplier={1.25}>
        {deviceInfo.versionString}
      </Text>
    </View>
  )
}

/**
 * Links keep a touch height of 44 points even when their text is smaller.
 */
const styles = StyleSheet.create({
  links: {alignItems: 'flex-start', marginTop: 12},
  link: {minHeight: 44, justifyContent: 'center'},
  version: {marginTop: 16},
})

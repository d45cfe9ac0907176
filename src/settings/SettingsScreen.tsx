import {StyleSheet} from 'react-native'
import {createInteractionHandle} from '#/core/interactions'
import {capitalize} from '#/core/text'
import {ANALYTICS_SCREEN_NAMES, EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {SCREEN_HOME, SCREEN_SETTINGS_LISTENING_STATS, SCREEN_SETTINGS_MAIN, SCREEN_SETTINGS_MY_ACCOUNT} from '#/data/screens'
import {useAppSelector} from '#/data/store/hooks'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {useWaiting} from '#/design/useWaiting'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {Divider} from './rows/Divider'
import {LinkRow} from './rows/LinkRow'
import {SettingsPage} from './SettingsPage'
import {LegalLinks, SupportAndLogOut} from './sections/Links'
import {Storage} from './sections/Storage'
import {DownloadSwitches, PlaybackSwitches} from './sections/Switches'

export function SettingsScreen() {
  const {navigate, goBack} = useBrimolaNavigation()
  const {isWaiting, waitFor} = useWaiting()
  const name = useAppSelector(state => state.settings.user?.name ?? '')
  const hasStats = useAppSelector(state => state.config.listening_stats.enabled !== false)
  useCurrentScreen(SCREEN_SETTINGS_MAIN)

  const close = () => {
    createInteractionHandle(SCREEN_HOME)
    goBack()
  }
  const openStats = () => {
    navigate(SCREEN_SETTINGS_LISTENING_STATS)
    trackEvent(EVENTS.CONTENT_ITEM_SELECTED, {screen_name: ANALYTICS_SCREEN_NAMES.SETTINGS, feature: 'Listening Stats'})
  }
  return (
    <SettingsPage close={close} isBusy={isWaiting}>
      <LinkRow
        heading="My Account"
        detail={capitalize(name)}
        onPress={() => navigate(SCREEN_SETTINGS_MY_ACCOUNT)}
        accessibilityLabel={`My Account ${name}`}
        testID="my-account"
      />
      <Divider />
      {hasStats && (
        <>
          <LinkRow heading="Listening Stats" detail="My Listening Stats" onPress={openStats} accessibilityLabel="Listening Stats" testID="my-listening-stats" />
          <Divider />
        </>
      )}
      <Text textStyle="heading28" style={styles.heading} accessibilityRole={AccessibilityRole.HEADER} accessibilityLabel="Settings">
        Settings
      </Text>
      <PlaybackSwitches />
      <DownloadSwitches />
      <Storage />
      <Divider />
      <SupportAndLogOut waitFor={waitFor} />
      <LegalLinks />
    </SettingsPage>
  )
}

const styles = StyleSheet.create({heading: {marginBottom: -8}})

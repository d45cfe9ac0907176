import {
  SCREEN_SETTINGS_AD_CONSENT,
  SCREEN_SETTINGS_DELETE_ACCOUNT,
  SCREEN_SETTINGS_LISTENING_STATS,
  SCREEN_SETTINGS_MAIN,
  SCREEN_SETTINGS_MY_ACCOUNT,
} from '#/data/screens'
import {useAppSelector} from '#/data/store/hooks'
import {colors} from '#/design/tokens/colors'
import {AdConsent} from '#/settings/AdConsent'
import {DeleteAccountScreen} from '#/settings/DeleteAccountScreen'
import {MyAccountScreen} from '#/settings/MyAccountScreen'
import {SettingsScreen} from '#/settings/SettingsScreen'
import {ListeningStatsScreen} from '#/settings/stats/ListeningStatsScreen'
import {NewListeningStatsScreen} from '#/settings/stats/NewListeningStatsScreen'
import {NativeStack} from './NativeStack'

const screenOptions = {animation: 'slide_from_right', contentStyle: {backgroundColor: colors.PrimaryBackground}} as const

export function SettingsNavigator() {
  const isNewStats = useAppSelector(state => state.config.use_new_listening_stats_screen)
  return (
    <NativeStack.Navigator initialRouteName={SCREEN_SETTINGS_MAIN} screenOptions={screenOptions}>
      <NativeStack.Screen name={SCREEN_SETTINGS_MAIN} component={SettingsScreen} />
      <NativeStack.Screen name={SCREEN_SETTINGS_MY_ACCOUNT} component={MyAccountScreen} />
      <NativeStack.Screen name={SCREEN_SETTINGS_DELETE_ACCOUNT} component={DeleteAccountScreen} />
      <NativeStack.Screen name={SCREEN_SETTINGS_LISTENING_STATS} component={isNewStats ? NewListeningStatsScreen : ListeningStatsScreen} />
      <NativeStack.Screen name={SCREEN_SETTINGS_AD_CONSENT} component={AdConsent} />
    </NativeStack.Navigator>
  )
}

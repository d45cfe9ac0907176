import {StyleSheet} from 'react-native'
import superfanBadge from '#/assets/images/superfan-badge.png'
import {createInteractionHandle} from '#/core/interactions'
import {useAppSelector} from '#/data/store/hooks'
import {useIsEntitled} from '#/data/store/useCustomerEntitlement'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {BrimolaLogo} from '#/design/logos/BrimolaLogo'
import {BrimolaPlusLogo} from '#/design/logos/BrimolaPlusLogo'
import {colors} from '#/design/tokens/colors'
import {HeaderIcons} from '#/design/widgets/HeaderIcons'
import {SCREEN_SETTINGS, SCREEN_SETTINGS_MAIN} from '#/navigation/screens'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {shouldLoadKidsEpisode as isKidsMode} from './appMode'
import {Settings} from './Settings'

/** Whose home page this is, and the way to the settings, which children do not get. */
export function HomeHeader() {
  const {navigate} = useBrimolaNavigation()
  const isPlusUser = useIsEntitled()
  const isForKids = useAppSelector(state => isKidsMode(state.appMode))
  const isSuperfan = useAppSelector(state => state.settings.settings.superfan)
  const badge = useAppSelector(state => state.config.superfan?.badge_image)
  const Logo = isPlusUser ? BrimolaPlusLogo : BrimolaLogo

  const settings = {
    IconComponent: isSuperfan ? badge || superfanBadge : Settings,
    accessibilityLabel: 'App Settings',
    accessibilityRole: AccessibilityRole.BUTTON,
    testID: 'Settings',
    onPress: () => {
      createInteractionHandle(SCREEN_SETTINGS_MAIN)
      navigate(SCREEN_SETTINGS)
    },
  }
  return (
    <HeaderIcons
      leftIcons={[{renderedIcon: <Logo color={colors.White} />}]}
      rightIcons={isForKids ? [] : [settings]}
      containerStyle={styles.header}
      leftIconContainerStyle={styles.logo}
      rightIconContainerStyle={styles.settings}
    />
  )
}

const styles = StyleSheet.create({
  header: {alignItems: 'center', minHeight: 24, marginBottom: 12},
  // Stands above the rows' headings.
  logo: {flex: 0, marginLeft: 20},
  settings: {flex: 1},
})

import {memo} from 'react'
import {StyleSheet, View} from 'react-native'
import superfanBadge from '#/assets/images/superfan-badge.png'
import {MultiCastButton} from '#/catalogue/MultiCastButton'
import {deviceInfo} from '#/core/deviceInfo'
import {createInteractionHandle} from '#/core/interactions'
import {isKidsMode} from '#/data/content/appMode'
import {SCREEN_SETTINGS, SCREEN_SETTINGS_MAIN} from '#/data/screens'
import {useAppSelector} from '#/data/store/hooks'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {Gear} from '#/design/icons/app/Gear'
import {HeaderIcons} from '#/design/widgets/HeaderIcons'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {WordmarkSelector} from './wordmarks/WordmarkSelector'
import type {Wordmark} from './wordmarks/wordmarks'

const BUTTON_WIDTH = 40
const EDGE = 3

type HomeHeaderProps = {wordmark: Wordmark | null; onChange(wordmark: Wordmark): void}

/** The home page selector, the cast button and the settings button. Kids mode has no settings. */
export const HomeHeader = memo(function HomeHeader({wordmark, onChange}: HomeHeaderProps) {
  const {navigate} = useBrimolaNavigation()
  const isPlusUser = useIsEntitled()
  const isForKids = useAppSelector(state => isKidsMode(state.appMode))
  const isSuperfan = useAppSelector(state => state.settings.settings.superfan)
  const badge = useAppSelector(state => state.config.superfan.badge_image)

  const settings = {
    IconComponent: isSuperfan ? badge || superfanBadge : Gear,
    accessibilityLabel: 'App Settings',
    testID: 'Settings',
    onPress: () => {
      createInteractionHandle(SCREEN_SETTINGS_MAIN)
      navigate(SCREEN_SETTINGS)
    },
  }
  const cast = {renderedIcon: <MultiCastButton />}
  const buttons = isForKids ? [cast] : [cast, settings]
  const width = buttons.length * BUTTON_WIDTH
  return (
    <View style={styles.header}>
      <WordmarkSelector onChange={onChange} hasBrimolaPlus={isPlusUser} selectedItem={wordmark} rightInset={EDGE + width} />
      <HeaderIcons rightIcons={buttons} containerStyle={[styles.toolbar, {width}]} rightIconContainerStyle={styles.buttons} />
    </View>
  )
})

const getTopInset = () => {
  if (deviceInfo.platform === 'android') return 0
  return deviceInfo.isIphoneXOrAbove ? 45 : 25
}

// A fixed height, so that the rows don't move when the selector appears.
const styles = StyleSheet.create({
  header: {marginTop: getTopInset(), height: 53},
  toolbar: {position: 'absolute', top: 12, right: EDGE, marginTop: 0},
  buttons: {flex: 1, marginRight: 0},
})

import {StyleSheet} from 'react-native'
import {showNotice} from '#/data/modal/notices'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {Hifispeaker} from '#/design/icons/player/Hifispeaker'
import {TouchableIcon} from '#/design/primitives/TouchableIcon'
import {colors} from '#/design/tokens/colors'
import {AirplayButton} from '#/platform/airplay/AirplayButton'
import {CastButton} from '#/platform/cast/CastButton'
import {phone} from '#/platform/phone/phone'

const labels = {
  CHROMECAST_ACTIVE: 'Google Cast Active',
  AIRPLAY_ACTIVE: 'Airplay Active',
  INACTIVE: 'Cast Audio',
} as const

/** Shows whether audio is being cast, and opens the device picker. */
export function MultiCastButton() {
  const dispatch = useAppDispatch()
  const isCasting = useAppSelector(state => state.chromecast.connected)
  const isAirplay = useAppSelector(state => state.media.isAirplay)
  if (phone.os === 'android') {
    return <CastButton tintColor={colors.White} style={styles.icon} accessibilityLabel={isCasting ? labels.CHROMECAST_ACTIVE : labels.INACTIVE} />
  }
  if (isCasting) return <CastButton tintColor={colors.HawkesBlue} style={styles.icon} accessibilityLabel={labels.CHROMECAST_ACTIVE} />
  if (isAirplay) {
    return <AirplayButton tintColor={colors.White} activeTintColor={colors.HawkesBlue} style={styles.icon} accessibilityLabel={labels.AIRPLAY_ACTIVE} />
  }
  const open = () => dispatch(showNotice('castDevices'))
  return <TouchableIcon IconComponent={Hifispeaker} containerStyle={styles.icon} onPress={open} accessible accessibilityLabel={labels.INACTIVE} />
}

const styles = StyleSheet.create({
  // A larger touch target. The negative margin keeps the icon aligned with its neighbours.
  icon: {width: 40, height: 40, padding: 8, marginVertical: -8},
})

import type {ReactNode} from 'react'
import {Animated, Pressable, StyleSheet, TouchableOpacity, useWindowDimensions, View} from 'react-native'
import {setModal} from '#/core/modal/modal'
import {MULTICAST_MODAL_KEY} from '#/core/names/modalKeys'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {useFocusWhenShown} from '#/design/accessibility/useFocusWhenShown'
import {useInert} from '#/design/accessibility/useInert'
import {AccessibilityRole, ImportantForAccessibility, importance} from '#/design/accessibility/vocabulary'
import {Exit} from '#/design/icons/app/Exit'
import {Hifispeaker} from '#/design/icons/player/Hifispeaker'
import {TouchableIcon} from '#/design/primitives/TouchableIcon'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {useBottomInset} from '#/design/useBottomInset'
import {useSheet} from '#/design/useSheet'
import {AirplayButton} from '#/platform/airplay/AirplayButton'
import {CastButton} from '#/platform/cast/CastButton'
import {phone} from '#/platform/phone/phone'

const labels = {
  CHROMECAST_ACTIVE: 'Google Cast Active',
  AIRPLAY_ACTIVE: 'Airplay Active',
  INACTIVE: 'Cast Audio',
  AIPLAY_BUTTON: 'Airplay or Bluetooth',
  GOOGLE_CAST_BUTTON: 'Google Cast',
} as const

/** Where the sound goes, and the way to send it elsewhere. */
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
  const open = () => dispatch(setModal(MULTICAST_MODAL_KEY, {renderChild: () => <DeviceSheet />, style: styles.overScreen}))
  return <TouchableIcon IconComponent={Hifispeaker} containerStyle={styles.icon} onPress={open} accessible accessibilityLabel={labels.INACTIVE} />
}

function DeviceSheet() {
  const panel = useFocusWhenShown()
  const paddingBottom = useBottomInset()
  const hasWifi = useAppSelector(state => state.netInfo.networkType === 'wifi')
  const {offset, isClosing, close} = useSheet(useWindowDimensions().height / 2)
  return (
    <View style={[styles.layer, isClosing && styles.leaving]}>
      <Pressable style={StyleSheet.absoluteFill} onPress={close} aria-hidden tabIndex={-1} />
      <Animated.View
        ref={panel}
        role="dialog"
        aria-modal
        aria-label="Connect to a device"
        tabIndex={-1}
        style={[styles.panel, {paddingBottom, transform: [{translateY: offset}]}]}
      >
        <Text textStyle="heading20" style={[styles.dark, styles.heading]} accessibilityRole={AccessibilityRole.HEADER}>
          Connect to a device
        </Text>
        {hasWifi && (
          <Row
            label="Google Cast"
            icon={<CastButton tintColor={colors.Black} />}
            chooser={<CastButton tintColor={colors.Transparent} style={styles.chooser} accessibilityLabel={labels.GOOGLE_CAST_BUTTON} />}
          />
        )}
        <Row
          label="AirPlay or Bluetooth"
          icon={<AirplayButton tintColor={colors.Black} />}
          chooser={
            <AirplayButton
              tintColor={colors.Transparent}
              activeTintColor={colors.Transparent}
              style={styles.chooser}
              onOpen={close}
              accessibilityLabel={labels.AIPLAY_BUTTON}
            />
          }
        />
        <View style={styles.footer}>
          <TouchableOpacity style={styles.close} onPress={close} accessibilityRole={AccessibilityRole.BUTTON} accessibilityLabel="Close">
            <Exit color={colors.ModalDarkText} />
            <Text textStyle="buttonLarge">CLOSE</Text>
          </TouchableOpacity>
        </View>
      </Animated.View>
    </View>
  )
}

/** The system opens its choosers by buttons of its own alone: one lies unseen over the whole row. */
function Row({label, icon, chooser}: {label: string; icon: ReactNode; chooser: ReactNode}) {
  const shown = useInert(true)
  return (
    <View style={styles.row}>
      <View ref={shown} {...importance(ImportantForAccessibility.NO_HIDE_DESCENDANTS)} style={styles.shown}>
        <View style={styles.rowIcon}>{icon}</View>
        <Text textStyle="heading16" style={styles.dark}>
          {label}
        </Text>
      </View>
      {chooser}
    </View>
  )
}

const styles = StyleSheet.create({
  // A finger needs more room than the icon, which stands in line with those beside it.
  icon: {width: 40, height: 40, padding: 8, marginVertical: -8},
  overScreen: {backgroundColor: colors.Transparent, pointerEvents: 'box-none'},
  layer: {flex: 1, justifyContent: 'flex-end'},
  leaving: {pointerEvents: 'none'},
  panel: {
    minHeight: 276,
    backgroundColor: colors.ModalBackground,
    borderTopLeftRadius: 12,
    borderTopRightRadius: 12,
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  dark: {color: colors.ModalDarkText},
  heading: {paddingTop: 20, paddingBottom: 12, paddingHorizontal: 20},
  row: {flexGrow: 1, minHeight: 56, justifyContent: 'center'},
  shown: {flexDirection: 'row', alignItems: 'center', paddingHorizontal: 20, pointerEvents: 'none'},
  rowIcon: {width: 30, height: 30, marginRight: 16, alignItems: 'center', justifyContent: 'center'},
  chooser: {position: 'absolute', top: 0, left: 0, width: '100%', height: '100%'},
  footer: {alignItems: 'center', padding: 16, borderTopWidth: 1, borderTopColor: colors.MulticastBorder},
  close: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    minHeight: 44,
    paddingHorizontal: 24,
    borderWidth: 1,
    borderColor: colors.MulticastBorder,
    borderRadius: 4,
  },
})

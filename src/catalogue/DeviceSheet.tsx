import {type ReactNode, useEffect, useEffectEvent} from 'react'
import {Animated, Pressable, StyleSheet, TouchableOpacity, useWindowDimensions, View} from 'react-native'
import {useAppSelector} from '#/data/store/hooks'
import {useFocusWhenShown} from '#/design/accessibility/useFocusWhenShown'
import {useInert} from '#/design/accessibility/useInert'
import {AccessibilityRole, ImportantForAccessibility, importance} from '#/design/accessibility/vocabulary'
import {Exit} from '#/design/icons/app/Exit'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {useBottomInset} from '#/design/useBottomInset'
import {useSheet} from '#/design/useSheet'
import {AirplayButton} from '#/platform/airplay/AirplayButton'
import {CastButton} from '#/platform/cast/CastButton'

const labels = {AIPLAY_BUTTON: 'Airplay or Bluetooth', GOOGLE_CAST_BUTTON: 'Google Cast'}

/** The sheet to choose a Google Cast, AirPlay or Bluetooth device, opened by `MultiCastButton`. */
export function DeviceSheet() {
  const panel = useFocusWhenShown()
  const paddingBottom = useBottomInset()
  const hasWifi = useAppSelector(state => state.netInfo.networkType === 'wifi')
  const {offset, isClosing, close} = useSheet(useWindowDimensions().height / 2)
  const isCasting = useAppSelector(state => state.chromecast.connected)
  const onCasting = useEffectEvent(close)
  useEffect(() => {
    if (isCasting) onCasting()
  }, [isCasting])
  return (
    <View style={[styles.layer, isClosing && styles.closing]}>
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
            nativeButton={<CastButton tintColor={colors.Transparent} style={styles.nativeButton} accessibilityLabel={labels.GOOGLE_CAST_BUTTON} />}
          />
        )}
        <Row
          label="AirPlay or Bluetooth"
          icon={<AirplayButton tintColor={colors.Black} />}
          nativeButton={
            <AirplayButton
              tintColor={colors.Transparent}
              activeTintColor={colors.Transparent}
              style={styles.nativeButton}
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

/** Only native buttons can open the system's device pickers, so a transparent one covers the whole row. */
function Row({label, icon, nativeButton}: {label: string; icon: ReactNode; nativeButton: ReactNode}) {
  const content = useInert(true)
  return (
    <View style={styles.row}>
      <View ref={content} {...importance(ImportantForAccessibility.NO_HIDE_DESCENDANTS)} style={styles.content}>
        <View style={styles.rowIcon}>{icon}</View>
        <Text textStyle="heading16" style={styles.dark}>
          {label}
        </Text>
      </View>
      {nativeButton}
    </View>
  )
}

const styles = StyleSheet.create({
  layer: {flex: 1, justifyContent: 'flex-end'},
  closing: {pointerEvents: 'none'},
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
  content: {flexDirection: 'row', alignItems: 'center', paddingHorizontal: 20, pointerEvents: 'none'},
  rowIcon: {width: 30, height: 30, marginRight: 16, alignItems: 'center', justifyContent: 'center'},
  nativeButton: {position: 'absolute', top: 0, left: 0, width: '100%', height: '100%'},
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

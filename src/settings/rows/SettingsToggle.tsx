/*
 * Shows one boolean from the settings store as a labelled switch and writes the opposite value
 * back when the user flips it. The visible switch and the accessibility activation of the row
 * share one toggle function, which reports the change to analytics if asked and then dispatches
 * the update. The component keeps no state of its own, so the switch moves when the store changes.
 * The prop types tie each setting to whether it may go to the server.
 */
import {StyleSheet, TouchableOpacity, View} from 'react-native'
import {ANALYTICS_ITEM_SELECTED_VALUES, ANALYTICS_SCREEN_NAMES, EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {updateSettings} from '#/data/settings/settingsStore'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import type {DeviceSettings, SettingsRecord, SharedSettings} from '#/data/store/slices/settings'
import {asOneElement} from '#/design/accessibility/oneElement'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Info} from '#/design/icons/app/Info'
import {Text} from '#/design/Text'
import {SwitchComponent} from '#/design/widgets/SwitchComponent'
import {serverNow} from '#/platform/clock/clock'

/**
 * Gives the names of the boolean settings in a type. For {a?: boolean; b: string} the mapped type
 * is {a: 'a'; b: never}, and indexing it leaves just 'a'. The -? keeps undefined out of the
 * result, and NonNullable lets optional or nullable booleans count.
 */
type Switchable<Settings> = {[Key in keyof Settings]-?: NonNullable<Settings[Key]> extends boolean ? Key : never}[keyof Settings]

/** Only shared settings can be sent to the server. */
type SettingKey = {settingsKey: Switchable<DeviceSettings>; shouldNetworkUpdate: false} | {settingsKey: Switchable<SharedSettings>; shouldNetworkUpdate?: true}

type SettingsToggleProps = SettingKey & {
  label?: string
  /** Opens an explanation of the setting. */
  infoButtonOnPress?: () => void
  testID?: string
  subText?: string
  /** Property name of the new value in the analytics event. Without it no event is sent. */
  analyticsKey?: string
}

const SHOW_INFO = 'show-info-modal'

/** A switch for one boolean setting. */
export function SettingsToggle({
  label = '',
  settingsKey,
  shouldNetworkUpdate = true,
  infoButtonOnPress,
  testID = '',
  subText = '',
  analyticsKey,
}: SettingsToggleProps) {
  const dispatch = useAppDispatch()
  // A setting that was never stored reads as off, so its first toggle writes true.
  const isOn = useAppSelector(state => state.settings.settings[settingsKey] ?? false)
  // The WiFi rule depends on automatic downloads, so its switch is disabled while those are off.
  // The comparison is with false itself: an unset downloadsNewEpisodes leaves the switch usable.
  const isDisabled = useAppSelector(({settings: {settings}}) => settingsKey === 'downloadsAllowWiFiOnly' && settings.downloadsNewEpisodes === false)

  const toggle = () => {
    // Accessibility activation also ends up here, so the disabled state has to be checked in this
    // function as well as on the switch.
    if (isDisabled) return
    // The event carries the new value, not the current one: turning on a switch with analyticsKey
    // "continuous_play" sends continuous_play: true.
    if (analyticsKey) {
      trackEvent(EVENTS.ITEM_SELECTED, {
        [analyticsKey]: !isOn,
        object_type: ANALYTICS_ITEM_SELECTED_VALUES.TOGGLE,
        screen_name: ANALYTICS_SCREEN_NAMES.SETTINGS,
      })
    }
    // Only episodes released after this date are downloaded automatically.
    const since = settingsKey === 'downloadsNewEpisodes' && {toggleDate: serverNow()}
    // For other settings since is false, and spreading false adds nothing. Flipping
    // downloadsNewEpisodes from off to on gives {downloadsNewEpisodes: true, toggleDate: now};
    // switching it off stores a new date too.
    const settingsToUpdate: SettingsRecord = {[settingsKey]: !isOn, ...since}
    void dispatch(updateSettings({settingsToUpdate, shouldNetworkUpdate}))
  }

  const accessibilityProps = asOneElement({
    accessibilityRole: AccessibilityRole.SWITCH,
    accessibilityState: {checked: isOn, disabled: isDisabled},
    accessibilityLabel: label,
    accessibilityHint: subText,
    onActivate: toggle,
    accessibilityActions: infoButtonOnPress && [{name: SHOW_INFO, label: 'show info modal'}],
    // The optional call covers toggles without an info button, and other action names do nothing
    // here.
    onAccessibilityAction: ({nativeEvent: {actionName}}) => !isDisabled && actionName === SHOW_INFO && infoButtonOnPress?.(),
  })

  const name = (
    <Text textStyle={isDisabled ? 'headingmuted16' : 'heading16'} style={styles.label} testID={`${testID}-text`}>
      {label}
    </Text>
  )
  return (
    <View style={styles.row} {...accessibilityProps}>
      <View style={styles.texts} testID={testID}>
        {infoButtonOnPress ? (
          <TouchableOpacity onPress={infoButtonOnPress} accessibilityRole={AccessibilityRole.BUTTON} accessibilityLabel={`About ${label}`} style={styles.named}>
            {name}
            <Info width={16} height={16} testID={`${testID}-info-button`} />
          </TouchableOpacity>
        ) : (
          name
        )}
        {subText ? (
          <Text textStyle="toggleSubText" testID={`${testID}-subtext`}>
            {subText}
          </Text>
        ) : null}
      </View>
      <SwitchComponent value={isOn} onToggle={toggle} disabled={isDisabled} accessibilityLabel={label} testID={`${testID}-switch`} />
    </View>
  )
}

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 16, minHeight: 48},
  texts: {flex: 1, justifyContent: 'center', minHeight: 48, paddingVertical: 8},
  named: {flexDirection: 'row', alignItems: 'center', gap: 8},
  label: {flexShrink: 1},
})

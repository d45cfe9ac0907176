import {StyleSheet, View} from 'react-native'
import {federatedAnd3pMapping, type ThirdPartyName} from '#/accounts/session/onboardingTexts'
import loadingRing from '#/assets/gifs/loading-ring.gif'
import type {FederatedIdentity} from '#/data/content/records'
import {useAppSelector} from '#/data/store/hooks'
import {asOneElement} from '#/design/accessibility/oneElement'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {LinkedCheckmark} from '#/design/icons/app/LinkedCheckmark'
import {Image} from '#/design/primitives/Image'
import {Text} from '#/design/Text'
import {SwitchComponent} from '#/design/widgets/SwitchComponent'
import {useLinkSwitch} from './useLinkSwitch'

type ThirdPartyToggleProps = {
  provider: ThirdPartyName
  testID: string
  /** Greys the name out. */
  isSettingDisabled?: boolean
  /** What the account is linked to, if anything. */
  currentEnabledProvider?: FederatedIdentity
  loading: boolean
}

export function ThirdPartyToggle({provider, testID, isSettingDisabled = false, currentEnabledProvider, loading}: ThirdPartyToggleProps) {
  const isOther = currentEnabledProvider !== undefined && currentEnabledProvider.provider !== federatedAnd3pMapping[provider]
  const identity = isOther ? undefined : currentEnabledProvider
  const {isOn, isBusy, toggle} = useLinkSwitch({provider, identity})
  const isLinking = useAppSelector(state => state.thirdParty.linkProcessing)
  const isLinked = identity !== undefined && !isBusy
  const isDisabled = isOther || isLinking || isBusy || loading
  const dimmed = isDisabled && styles.disabled

  const accessibilityProps = asOneElement({
    accessibilityLabel: provider,
    accessibilityRole: AccessibilityRole.SWITCH,
    accessibilityState: {checked: isOn, disabled: isDisabled},
    onActivate: () => !isDisabled && toggle(!isOn),
  })
  return (
    <View style={styles.row} {...accessibilityProps}>
      <View style={[styles.texts, dimmed]}>
        <View style={styles.name}>
          <Text textStyle={isSettingDisabled || isLinking ? 'headingmuted16' : 'heading16'} testID={testID}>
            {provider}
          </Text>
          {isLinked && <LinkedCheckmark width={16} height={16} />}
        </View>
        <Text textStyle={isLinked ? 'linkedText' : 'notLinkedText'} testID={testID}>
          {isLinked ? 'LINKED' : 'NOT LINKED'}
        </Text>
      </View>
      {isBusy && <Image local source={loadingRing} style={styles.ring} />}
      <View style={dimmed}>
        <SwitchComponent value={isOn} onToggle={toggle} disabled={isDisabled} accessibilityLabel={provider} testID={`${testID}-switch`} />
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', gap: 16, minHeight: 56},
  texts: {flex: 1},
  ring: {width: 18, height: 18},
  disabled: {opacity: 0.3},
  name: {flexDirection: 'row', alignItems: 'center', gap: 8},
})

import {StyleSheet, View} from 'react-native'
import type {ThirdPartyName} from '#/accounts/session/onboardingTexts'
import {ProviderLogo} from '#/design/logos/ProviderLogo'
import {colors} from '#/design/tokens/colors'
import {SuccessCheckMark} from './icons'

/** One of the two linked accounts: the provider's, or ours if there is no `provider`. */
export const AccountSuccessWithProvider = ({provider}: {provider?: ThirdPartyName}) => (
  <View style={styles.tile}>
    <ProviderLogo provider={provider} size={45} />
    <View style={styles.check}>
      <SuccessCheckMark />
    </View>
  </View>
)

const styles = StyleSheet.create({
  tile: {
    width: 72,
    height: 72,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: colors.AnotherGrey,
    borderRadius: 4,
    backgroundColor: colors.White,
    zIndex: 1,
  },
  check: {position: 'absolute', top: -16, right: -16},
})

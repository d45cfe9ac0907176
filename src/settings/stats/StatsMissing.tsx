import {StyleSheet, View} from 'react-native'
import alertImage from '#/assets/images/Alert-2x.png'
import {ButtonFilled} from '#/design/ButtonFilled'
import {NoScreenData} from '#/design/catalogue/NoScreenData'
import {SettingsPage} from '../SettingsPage'

/** Stands in for a year that cannot be had right now. */
export const StatsMissing = ({onBack, onRetry}: {onBack: () => void; onRetry: () => void}) => (
  <SettingsPage back={onBack}>
    <NoScreenData title="Whoops!" message="We're unable to load your listening stats right now." imgSource={alertImage} local />
    <View style={styles.retry}>
      <ButtonFilled title="Try Again" onPress={onRetry} accessible accessibilityLabel="Try Again" />
    </View>
  </SettingsPage>
)

const styles = StyleSheet.create({retry: {marginTop: 32}})

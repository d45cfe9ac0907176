import {StyleSheet, View} from 'react-native'
import {Spinner} from '#/design/primitives/Spinner'
import {colors} from '#/design/tokens/colors'

/** Lies over a whole screen while something is at work that nothing on it may disturb. */
export const BusyLayer = () => (
  <View style={[StyleSheet.absoluteFill, styles.layer]} accessibilityViewIsModal>
    <Spinner />
  </View>
)

const styles = StyleSheet.create({layer: {zIndex: 3, backgroundColor: colors.Black40}})

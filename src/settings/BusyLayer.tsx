import {StyleSheet, View} from 'react-native'
import {Spinner} from '#/design/primitives/Spinner'
import {colors} from '#/design/tokens/colors'

/** Covers a whole screen with a spinner and blocks all touches. */
export const BusyLayer = () => (
  <View style={[StyleSheet.absoluteFill, styles.layer]} accessibilityViewIsModal>
    <Spinner />
  </View>
)

const styles = StyleSheet.create({layer: {zIndex: 3, backgroundColor: colors.Black40}})

import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {colors} from '#/design/tokens/colors'
import {Loader} from './Loader'

export const Spinner = ({spinnerStyle}: {spinnerStyle?: StyleProp<ViewStyle>}) => (
  <View style={[styles.box, spinnerStyle]} testID="loading-spinner">
    <Loader containerStyle={styles.clear} />
  </View>
)

const styles = StyleSheet.create({
  box: {flex: 1, width: '100%', marginTop: 24},
  clear: {backgroundColor: colors.Transparent},
})

import {StyleSheet, View} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {ButtonFilled} from '#/design/ButtonFilled'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'

/** Empty state when no show matches the filters. */
export const NoShows = ({onReset}: {onReset: () => void}) => (
  <View style={styles.block}>
    <Text textStyle="heading20" accessibilityRole={AccessibilityRole.HEADER}>
      No Results
    </Text>
    <Text textStyle="body14" style={styles.text}>
      Your selected filter(s) may hide shows and episodes. Please adjust or reset your filter(s).
    </Text>
    <ButtonFilled
      title="Reset All Filters"
      buttonTextStyle="body14"
      onPress={onReset}
      style={styles.button}
      accessible
      accessibilityLabel="Reset"
      accessibilityHint="Resets Language Options"
    />
  </View>
)

const styles = StyleSheet.create({
  block: {alignItems: 'center', gap: 16, paddingTop: 60, paddingHorizontal: 40},
  text: {textAlign: 'center'},
  button: {backgroundColor: colors.Transparent, borderWidth: 1, borderColor: colors.White},
})

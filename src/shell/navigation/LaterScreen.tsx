import {StyleSheet, View} from 'react-native'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'

/** Stands in a route whose screen is still to come. */
export const laterScreen = (name: string) => () => (
  <View style={styles.screen}>
    <Text textStyle="body16" style={styles.line}>
      {name} will open here in a later version.
    </Text>
  </View>
)

const styles = StyleSheet.create({
  screen: {flex: 1, alignItems: 'center', justifyContent: 'center', padding: 24, backgroundColor: colors.PrimaryBackground},
  line: {color: colors.CloudyBlue, textAlign: 'center'},
})

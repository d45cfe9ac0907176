import {ScrollView, StyleSheet, View} from 'react-native'
import {OffsetFooter} from '#/catalogue/OffsetFooter'
import {openUrl} from '#/core/openUrl'
import {useAppSelector} from '#/data/store/hooks'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {LineDrawing} from '#/design/icons/Drawing'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {Path} from '#/platform/svg/svg'

export function NoResults() {
  const email = useAppSelector(state => state.config.support_email)
  return (
    <ScrollView contentContainerStyle={styles.block}>
      <View style={styles.icon}>
        <SearchDisabled />
      </View>
      <Text textStyle="heading20" accessibilityRole={AccessibilityRole.HEADER} testID="No Results">
        No Results
      </Text>
      <Text textStyle="body16" style={styles.text} onPress={() => openUrl(`mailto:${email}`)}>
        Contact{' '}
        <Text textStyle="body16" style={styles.address}>
          {email}
        </Text>{' '}
        if you think we’re missing something.
      </Text>
      <OffsetFooter />
    </ScrollView>
  )
}

const SearchDisabled = () => (
  <LineDrawing stroke="#fff">
    <Path d="M17.5 10.5a7 7 0 1 1-14 0 7 7 0 0 1 14 0zM15.5 15.5l5 5" strokeOpacity={0.5} />
    <Path d="m8.5 8.5 4 4M12.5 8.5l-4 4" />
  </LineDrawing>
)

const styles = StyleSheet.create({
  block: {alignItems: 'center', paddingHorizontal: 20, paddingTop: 40},
  icon: {width: 110, height: 110, marginBottom: 12},
  text: {marginTop: 12, textAlign: 'center'},
  address: {color: colors.LightBlue},
})

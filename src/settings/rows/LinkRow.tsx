/*
 * Draws a touchable row with a heading, an optional second line and a chevron at the right edge.
 * The texts take up the free width, which keeps the chevron at the edge however short the heading
 * is.
 */
import {StyleSheet, TouchableOpacity, View} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Right} from '#/design/icons/app/Right'
import {Text} from '#/design/Text'

/**
 * The component takes out heading and detail; onPress, accessibilityLabel and testID go to the
 * touchable as they are. An empty detail counts as none.
 */
type LinkRowProps = {heading: string; detail?: string; onPress: () => void; accessibilityLabel: string; testID: string}

/** Opens another settings page. */
export const LinkRow = ({heading, detail, ...press}: LinkRowProps) => (
  <TouchableOpacity accessibilityRole={AccessibilityRole.BUTTON} style={styles.row} {...press}>
    <View style={styles.texts}>
      <Text textStyle="heading20">{heading}</Text>
      {detail ? <Text textStyle="bodyMuted16">{detail}</Text> : null}
    </View>
    <View style={styles.chevron}>
      <Right />
    </View>
  </TouchableOpacity>
)

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 16, minHeight: 48},
  texts: {flex: 1, gap: 2},
  chevron: {width: 24, height: 24},
})

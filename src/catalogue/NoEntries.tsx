import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {SCREEN_LIBRARY_DOWNLOADS} from '#/data/screens'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Download} from '#/design/icons/player/Download'
import {Text} from '#/design/Text'
import {AddCircleWhite} from './AddCircleWhite'

type NoEntriesProps = {title: string; copy: string; screen?: string; iconStyle?: StyleProp<ViewStyle>}

/** Empty state of a library list, which explains how to add the first entry. */
export const NoEntries = ({title, copy, screen, iconStyle}: NoEntriesProps) => (
  <View style={styles.block} testID="No Entries">
    <View style={iconStyle ?? styles.icon}>{screen === SCREEN_LIBRARY_DOWNLOADS ? <Download /> : <AddCircleWhite />}</View>
    <Text textStyle="heading20" style={styles.title} accessibilityRole={AccessibilityRole.HEADER} testID={title}>
      {title}
    </Text>
    <Text textStyle="body16" style={styles.copy} testID="no-downloads-text">
      {copy}
    </Text>
  </View>
)

const styles = StyleSheet.create({
  block: {width: '100%', alignItems: 'center', marginTop: 100},
  icon: {width: 120, height: 120},
  title: {textAlign: 'center', marginVertical: 16},
  copy: {textAlign: 'center', marginBottom: 24, marginHorizontal: 2},
})

import {StyleSheet, View} from 'react-native'
import {useAnnouncement} from '#/design/accessibility/useAnnouncement'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {TryAgain} from './TryAgain'

/** Error state for a part of a screen. For a whole screen use `NoScreenData`. */
export function CannotLoad({onRetry}: {onRetry: () => unknown}) {
  useAnnouncement(REASON)
  return (
    <View style={styles.block} accessibilityRole={AccessibilityRole.ALERT} testID="cannot-load">
      <Text textStyle="heading20" style={styles.text}>
        Whoops!
      </Text>
      <Text textStyle="body16" style={styles.text}>
        {REASON}
      </Text>
      <TryAgain onPress={onRetry} />
    </View>
  )
}

const REASON = "We're unable to load this right now."

const styles = StyleSheet.create({
  block: {alignItems: 'center', gap: 12, paddingVertical: 40, paddingHorizontal: 20},
  text: {textAlign: 'center'},
})

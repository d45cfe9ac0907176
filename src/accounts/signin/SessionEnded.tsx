import {StyleSheet} from 'react-native'
import {useSignInOptionsText} from '#/accounts/session/onboardingTexts'
import {useAnnouncement} from '#/design/accessibility/useAnnouncement'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {DEFAULT_FONT} from '#/design/tokens/fonts'

/** Explains that the session expired, to a user who was signed out automatically. */
export function SessionEnded() {
  const {tokenExpiryMessage} = useSignInOptionsText()
  useAnnouncement(tokenExpiryMessage)
  return (
    <Text textStyle="body16" style={styles.text} accessibilityRole={AccessibilityRole.ALERT}>
      {tokenExpiryMessage}
    </Text>
  )
}

const styles = StyleSheet.create({text: {color: colors.Error, fontFamily: DEFAULT_FONT.FONT_500}})

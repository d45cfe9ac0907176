import {StyleSheet, View} from 'react-native'
import {useSignInOptionsText} from '#/accounts/session/onboardingTexts'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {DEFAULT_FONT} from '#/design/tokens/fonts'
import {FormHeading} from '../form/FormHeading'

type SignInHeadingProps = {showTokenRefreshFailedMessage?: boolean}

export function SignInHeading({showTokenRefreshFailedMessage = false}: SignInHeadingProps) {
  const {headerWelcomeText, headerCallToActionText, tokenExpiryMessage} = useSignInOptionsText()
  return (
    <View style={styles.heading}>
      <FormHeading text={headerWelcomeText} testID="Landing Text" />
      <Text textStyle="heading20regular" style={styles.callToAction} testID="Landing Text CTA">
        {headerCallToActionText}
      </Text>
      {showTokenRefreshFailedMessage && (
        <Text textStyle="body16" style={styles.expiry} accessibilityRole={AccessibilityRole.ALERT}>
          {tokenExpiryMessage}
        </Text>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  heading: {width: '100%'},
  callToAction: {marginTop: 32},
  expiry: {marginTop: 16, color: colors.Error, fontFamily: DEFAULT_FONT.FONT_500},
})

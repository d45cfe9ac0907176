import {StyleSheet, View} from 'react-native'
import {useSignInOptionsText} from '#/accounts/session/onboardingTexts'
import {FormHeading} from '#/design/form/FormHeading'
import {Text} from '#/design/Text'
import {SessionEnded} from './SessionEnded'

type SignInHeadingProps = {showTokenRefreshFailedMessage?: boolean}

export function SignInHeading({showTokenRefreshFailedMessage = false}: SignInHeadingProps) {
  const {headerWelcomeText, headerCallToActionText} = useSignInOptionsText()
  return (
    <View style={styles.heading}>
      <FormHeading text={headerWelcomeText} testID="Landing Text" />
      <Text textStyle="heading20regular" style={styles.callToAction} testID="Landing Text CTA">
        {headerCallToActionText}
      </Text>
      {showTokenRefreshFailedMessage && (
        <View style={styles.expiry}>
          <SessionEnded />
        </View>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  heading: {width: '100%'},
  callToAction: {marginTop: 32},
  expiry: {marginTop: 16},
})

import type {ReactNode} from 'react'
import {StyleSheet, useWindowDimensions, View} from 'react-native'
import {useAnnouncement} from '#/design/accessibility/useAnnouncement'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {AuthenticationFailed} from '#/design/icons/app/AuthenticationFailed'
import {LargeButton} from '#/design/LargeButton'
import {getScaleOfWholeWords} from '#/design/measure'
import {Text} from '#/design/Text'
import {withBackground} from '#/design/widgets/withBackground'

/** An error message about a sign-in provider, with a button as its child. */
export function FailurePanel({heading, message, children}: {heading: string; message: string; children: ReactNode}) {
  const {width} = useWindowDimensions()
  useAnnouncement(`${heading}. ${message}`)
  return (
    <View style={styles.panel}>
      <View style={styles.heading}>
        <AuthenticationFailed />
        <Text
          textStyle="heading28"
          style={styles.title}
          maxFontSizeMultiplier={getScaleOfWholeWords({text: heading, width: width - HEADING_MARGIN, fontStyle: 'heading28'})}
          accessibilityRole={AccessibilityRole.ALERT}
        >
          {heading}
        </Text>
      </View>
      <Text textStyle="body16" style={styles.message}>
        {message}
      </Text>
      {children}
    </View>
  )
}

type ThirdPartyErrorProps = {
  onReturnCallback: () => void
  texts: {authenticationFailed: string; connectedToAnotherAccountMessage: string; authenticationFailedMessage: string}
  /** Whether the provider's account is already linked to another user. */
  alreadyExists: boolean
}

export const ThirdPartyError = withBackground(({onReturnCallback, texts, alreadyExists}: ThirdPartyErrorProps) => (
  <FailurePanel heading={texts.authenticationFailed} message={alreadyExists ? texts.connectedToAnotherAccountMessage : texts.authenticationFailedMessage}>
    <LargeButton title="Return to my Account" onPress={onReturnCallback} hint="Return to my Account" testID="Return to my account" />
  </FailurePanel>
))

const MARGIN = 20
const ICON = 32
const GAP = 12
const HEADING_MARGIN = 2 * MARGIN + ICON + GAP

const styles = StyleSheet.create({
  panel: {flex: 1, width: '100%', maxWidth: 480, alignSelf: 'center', justifyContent: 'center', paddingHorizontal: MARGIN, gap: 32},
  heading: {flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: GAP},
  title: {flexShrink: 1},
  message: {textAlign: 'center'},
})

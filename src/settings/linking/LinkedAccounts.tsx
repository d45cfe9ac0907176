import {useEffect, useEffectEvent} from 'react'
import {StyleSheet} from 'react-native'
import {type ThirdPartyName, useSettingsLinkText, useThirdPartyEnabled} from '#/accounts/session/onboardingTexts'
import {CannotLoad} from '#/catalogue/CannotLoad'
import {trace} from '#/core/logger/logger'
import {getFederatedIdentities} from '#/data/api/identity'
import {useAsyncData} from '#/data/hooks/useAsyncData'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {onOutcome} from './outcome'
import {ThirdPartyToggle} from './ThirdPartyToggle'

async function getLinkedAccounts() {
  trace('getLinkedAccounts :: Getting linked accounts')
  return (await getFederatedIdentities()) ?? []
}

/** A switch for each provider. Only one can be linked at a time. */
export function LinkedAccounts({onLinked}: {onLinked: (provider: ThirdPartyName) => void}) {
  const {settingsLinkText} = useSettingsLinkText()
  const {amazonSignInEnabled, googleSignInEnabled, appleSignInEnabled} = useThirdPartyEnabled()
  const {data: identities, retry} = useAsyncData(getLinkedAccounts)
  const show = useEffectEvent((linked?: ThirdPartyName) => {
    if (linked) onLinked(linked)
    return retry()
  })
  useEffect(() => onOutcome(linked => show(linked)), [])
  const providers = [amazonSignInEnabled && 'Amazon', googleSignInEnabled && 'Google', appleSignInEnabled && 'Apple'] as const
  return (
    <>
      <Text textStyle="heading20" accessibilityRole={AccessibilityRole.HEADER}>
        Linked Accounts
      </Text>
      <Text textStyle="body14" style={styles.text}>
        {settingsLinkText}
      </Text>
      {identities === null && <CannotLoad onRetry={retry} />}
      {providers.map(
        provider =>
          provider && (
            <ThirdPartyToggle
              key={provider}
              provider={provider}
              testID={`Link Toggle ${provider}`}
              currentEnabledProvider={identities?.[0]}
              loading={!identities}
            />
          ),
      )}
    </>
  )
}

const styles = StyleSheet.create({text: {marginTop: 8, marginBottom: 8}})

import {checkAndHandleEmbraceConsent} from '#/core/consent/consent'
import {errorText, warn} from '#/core/logger/logger'
import {analyticsLogin, setUserIdentifierForBranch, setUserIdentifiersForAmplitude} from '#/data/analytics/identity'
import {type CurrentUser, getCurrentUser, getUserIdSilently} from '#/data/session/currentUser'
import {marketing} from '#/platform/marketing/marketing'
import {monitoring} from '#/platform/monitoring/monitoring'

export {clearUserIdentifiersForEmbrace as clearUserIdentifiers} from '#/core/logger/identity'

/** Identifies the user to analytics, monitoring and marketing. */
export async function setUserIdentifiers(): Promise<void> {
  const user = getCurrentUser()
  if (!user) return
  const {username, attributes} = user
  setUserIdentifiersForAmplitude(username)
  void identifyForMonitoring(user)
  marketing.changeUser(username)
  setUserIdentifierForBranch(username)
  analyticsLogin({email: attributes?.email, customerId: username})
}

async function identifyForMonitoring({username, attributes}: CurrentUser): Promise<void> {
  if (!attributes?.name || !attributes.email) return
  try {
    const isRefused = await checkAndHandleEmbraceConsent()
    // The user may have signed out while the consent service was responding.
    if (isRefused || getUserIdSilently() !== username) return
    monitoring.setUserIdentifier(username)
    monitoring.setUsername(attributes.name)
    monitoring.setUserEmail(attributes.email)
  } catch (failure) {
    warn('identifyForMonitoring', {error: errorText(failure)})
  }
}

export async function refreshThirdPartyData(): Promise<void> {
  try {
    await setUserIdentifiers()
  } catch (failure) {
    warn('refreshThirdPartyData', {error: errorText(failure)})
  }
}

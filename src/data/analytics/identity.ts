import {error, errorText, trace, warn} from '#/core/logger/logger'
import {analytics} from '#/platform/analytics/analytics'
import {links} from '#/platform/links/links'
import {ATTRIBUTES} from './events'

/** Sets attributes of the user in one call. Skips entries without a value, but not empty lists. */
export async function setAnalyticsUserAttributes(attributes: {key: string; value?: unknown}[] = []): Promise<unknown> {
  try {
    return await analytics.identify(Object.fromEntries(attributes.filter(({key, value}) => key && value).map(({key, value}) => [key, value])))
  } catch (failure) {
    warn('setAnalyticsUserAttributes failed to set', {error: errorText(failure)})
    return null
  }
}

export function setUserIdentifiersForAmplitude(userId?: string | null): void {
  if (!userId) {
    trace('No userId was provided on setUserIdentifiersForAmplitude')
    return
  }
  trace('setUserIdentifiersForAmplitude attempting to set')
  try {
    analytics.setUserId(userId)
  } catch (failure) {
    error('setUserIdentifiersForAmplitude failed to set', {error: errorText(failure)})
  }
}

/** Doesn't wait for the response to the attribute: it may never come, and would block the sign-in. */
export function analyticsLogin({email, customerId}: {email?: string | null; customerId: string}) {
  setUserIdentifiersForAmplitude(customerId)
  trace('User ID set for Amplitude')
  if (email) void setAnalyticsUserAttributes([{key: ATTRIBUTES.EMAIL, value: email}])
}

export function analyticsLogout() {
  try {
    trace('analyticsLogout clearning userId for amplitude')
    analytics.setUserId(null)
  } catch (failure) {
    error('analyticsLogout error', {error: errorText(failure)})
  }
}

/** Adds the user and the device to the events of the link service. */
export function setUserIdentifierForBranch(userId?: string | null, deviceId?: string | null) {
  if (userId) links.setRequestMetadata('$amplitude_user_id', userId)
  if (deviceId) links.setRequestMetadata('$amplitude_device_id', deviceId)
}

import {error, errorText, trace, warn} from '#/core/logger/logger'
import {analytics} from '#/platform/analytics/analytics'
import {links} from '#/platform/links/links'
import {ATTRIBUTES} from './events'

/** Sets attributes of the listener in one operation; entries without a value are left out, an empty list is a value. */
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

/** The service confirms an attribute once it has received it, which may be never: no sign-in waits for that. */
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

/** Lets the link service attach the listener and the device to what it reports. */
export function setUserIdentifierForBranch(userId?: string | null, deviceId?: string | null) {
  if (userId) links.setRequestMetadata('$amplitude_user_id', userId)
  if (deviceId) links.setRequestMetadata('$amplitude_device_id', deviceId)
}

import {clearUserIdentifiersForEmbrace} from '#/core/logger/identity'
import {errorText, info, trace, warn} from '#/core/logger/logger'
import {analytics} from '#/platform/analytics/analytics'
import {consent} from '#/platform/consent/consent'
import {marketing} from '#/platform/marketing/marketing'
import {phone} from '#/platform/phone/phone'

// IDs of our services in the consent service
const AMPLITUDE_ONETRUST_ID = '5f1c7a30-2b84-4d9e-9c61-0a7e3d5b8f12'
const BRAZE_ONETRUST_ID = 'a94e02d7-6c3b-4f58-8e1d-73b5c9f2046a'
const EMBRACE_ONETRUST_IDS = {ios: 'c2d8b6f1-90a7-4e35-b4c8-1f6e7a03d95b', android: '3e7f50c9-d18a-46b2-a5f3-8c9d2e60b714'}
const getEmbraceId = () => EMBRACE_ONETRUST_IDS[phone.os]

const DENIED = 0

function toggleAmplitude(disabled: boolean) {
  trace(`toggleAmplitude :: disabled value : ${disabled}`)
  analytics.setOptOut(disabled)
}

function toggleBraze(disabled: boolean) {
  trace(`toggleBraze :: disabled value : ${disabled}`)
  if (disabled) marketing.disable()
  else marketing.enable()
}

function toggleEmbrace(disabled: boolean) {
  trace(`toggleEmbrace :: disabled value : ${disabled}`)
  if (disabled) clearUserIdentifiersForEmbrace()
}

// Only disables services. When the user gives consent again, the change event in `followConsent` enables them.
async function disableIfDenied(service: string, id: string, toggle: (disabled: boolean) => void): Promise<boolean> {
  const status = await consent.getStatus(id)
  trace(`Checked ${service} Consent, Result : ${status}`)
  if (status === DENIED) toggle(true)
  return status === DENIED
}

/** Each check returns true if the user has denied consent, and rejects if the consent service fails. */
export const checkAndHandleAmplitudeConsent = () => disableIfDenied('Amplitude', AMPLITUDE_ONETRUST_ID, toggleAmplitude)
const checkAndHandleBrazeConsent = () => disableIfDenied('Braze', BRAZE_ONETRUST_ID, toggleBraze)
export const checkAndHandleEmbraceConsent = () => disableIfDenied('Embrace', getEmbraceId(), toggleEmbrace)

export function showConsentPage() {
  trace('Opening SDK Consent Page')
  consent.showBanner()
}

export function applyConsent() {
  for (const check of [checkAndHandleAmplitudeConsent, checkAndHandleBrazeConsent, checkAndHandleEmbraceConsent])
    check().catch(failure => warn('applyConsent', {error: errorText(failure)}))
}

/** Applies the stored consent and subscribes to changes, for as long as the app runs. */
export function followConsent() {
  applyConsent()
  const services: [id: string, toggle: (disabled: boolean) => void][] = [
    [AMPLITUDE_ONETRUST_ID, toggleAmplitude],
    [BRAZE_ONETRUST_ID, toggleBraze],
    [getEmbraceId(), toggleEmbrace],
  ]
  consent.setBroadcastIds(services.map(([id]) => id))
  for (const [id, toggle] of services) {
    consent.onChange(id, (reportedId, status) => {
      info(`Consent status for ${id} ${reportedId} has been updated to ${status}`)
      toggle(!status)
    })
  }
}

import {useEffect} from 'react'
import {applyConsent, followConsent} from '#/core/consent/consent'
import {useAppSelector} from '#/data/store/hooks'

/** Draws nothing: the listener's choices rule analytics, marketing and monitoring. */
export function ConsentManager() {
  // Without a network the consent service has not started, and choices are made and hold all the same.
  useEffect(followConsent, [])

  // It may know more than the device.
  const isConsentReady = useAppSelector(state => state.startup.oneTrustInitialized)
  useEffect(() => {
    if (isConsentReady) applyConsent()
  }, [isConsentReady])
  return null
}

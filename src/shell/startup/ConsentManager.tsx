import {useEffect} from 'react'
import {applyConsent, followConsent} from '#/core/consent/consent'
import {useAppSelector} from '#/data/store/hooks'

/** Applies the user's consent to analytics, marketing and monitoring. */
export function ConsentManager() {
  // Works offline too: consent choices apply even before the consent service has started.
  useEffect(followConsent, [])

  // The service may have newer choices than the device.
  const isConsentReady = useAppSelector(state => state.startup.oneTrustInitialized)
  useEffect(() => {
    if (isConsentReady) applyConsent()
  }, [isConsentReady])
  return null
}

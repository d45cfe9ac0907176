import {useEffect} from 'react'
import {useAppSelector} from '#/data/store/hooks'
import {followConsent} from './consent'

/** Draws nothing: once the consent service has started, its choices rule analytics, marketing and monitoring. */
export function ConsentManager() {
  const isConsentReady = useAppSelector(state => state.startup.oneTrustInitialized)
  useEffect(() => {
    if (isConsentReady) followConsent()
  }, [isConsentReady])
  return null
}

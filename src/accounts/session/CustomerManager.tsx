import {useEffect} from 'react'
import {useRetry} from '#/data/hooks/useRetry'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {phone} from '#/platform/phone/phone'
import {unsubscribeFromCustomerData} from './customer'
import {followCustomer, resumeSession} from './customerSession'

/** Keeps the user's customer record up to date while the app is in the foreground. */
export function CustomerManager() {
  const dispatch = useAppDispatch()
  const areSettingsLoaded = useAppSelector(state => state.settings.settings.isAsyncComplete)

  // biome-ignore lint/correctness/useExhaustiveDependencies: freshly loaded settings may enable Dolby Atmos, which depends on the tier
  useEffect(() => {
    void dispatch(followCustomer())
    return phone.onAppState(state => {
      if (state === 'active') void dispatch(resumeSession())
      else dispatch(unsubscribeFromCustomerData())
    })
  }, [dispatch, areSettingsLoaded])

  // Without a subscription, after a lost connection or an offline start, updates are missed.
  const isSubscribed = useAppSelector(state => state.customer.subscriber !== null)
  useRetry(!isSubscribed, () => dispatch(followCustomer()))

  useEffect(() => () => dispatch(unsubscribeFromCustomerData()), [dispatch])
  return null
}

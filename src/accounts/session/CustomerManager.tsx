import {useEffect} from 'react'
import {useRetry} from '#/data/hooks/useRetry'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {phone} from '#/platform/phone/phone'
import {unsubscribeFromCustomerData} from './customer'
import {followCustomer, resumeSession} from './customerSession'

/** Follows the listener's customer record while the application is in front. */
export function CustomerManager() {
  const dispatch = useAppDispatch()
  const areSettingsLoaded = useAppSelector(state => state.settings.settings.isAsyncComplete)

  // biome-ignore lint/correctness/useExhaustiveDependencies: settings that have just been loaded may claim Dolby Atmos, which the tier decides
  useEffect(() => {
    void dispatch(followCustomer())
    return phone.onAppState(state => {
      if (state === 'active') void dispatch(resumeSession())
      else dispatch(unsubscribeFromCustomerData())
    })
  }, [dispatch, areSettingsLoaded])

  // After a lost connection, or a start without one, changes have been missed.
  const isFollowed = useAppSelector(state => state.customer.subscriber !== null)
  useRetry(!isFollowed, () => dispatch(followCustomer()))

  useEffect(() => () => dispatch(unsubscribeFromCustomerData()), [dispatch])
  return null
}

import {useEffect} from 'react'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {isOnline} from '#/data/store/selectors'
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

  // Whoever started without a network has not been confirmed yet.
  const canConfirm = useAppSelector(state => isOnline(state) && !state.startup.hasAuthedUser)
  useEffect(() => {
    if (canConfirm) void dispatch(followCustomer())
  }, [dispatch, canConfirm])

  useEffect(() => () => dispatch(unsubscribeFromCustomerData()), [dispatch])
  return null
}

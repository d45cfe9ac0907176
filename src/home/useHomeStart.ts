import {useContext, useEffect} from 'react'
import {checkPing} from '#/core/connectivity'
import {errorText, warn} from '#/core/logger/logger'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {setForcedOffline} from '#/data/store/slices/netInfo'
import {notifications} from '#/platform/notifications/notifications'
import {rehydrateSortSettings} from '#/shows/sortSettings'
import {CollectionContext} from './contexts'

/** Work for the whole app that can wait until the home screen is mounted. */
export function useHomeStart() {
  const dispatch = useAppDispatch()
  const {heroInfo} = useContext(CollectionContext)
  const isForcedOffline = useAppSelector(state => state.netInfo.isForcedOffline)
  const pingCheck = useAppSelector(state => state.config.ping_check)

  useEffect(() => {
    void dispatch(rehydrateSortSettings())
    notifications
      .request({alert: true, sound: true, badge: true, provisional: true})
      .catch(failure => warn('requestPushPermission', {error: errorText(failure)}))
  }, [dispatch])

  // If a hero card has loaded, the network works after all.
  const mayBeOnline = heroInfo !== null && isForcedOffline
  useEffect(() => {
    if (!mayBeOnline) return
    const {ipv4, timeout, limit} = pingCheck
    const onSuccess = () => {
      warn(`Ping is less than ${limit}, disabling forced offline`)
      dispatch(setForcedOffline(false))
    }
    void checkPing({ipv4, timeout, limit, onSuccess})
  }, [dispatch, mayBeOnline, pingCheck])
}

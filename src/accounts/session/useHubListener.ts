import {useEffect} from 'react'
import {trace, warn} from '#/core/logger/logger'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {setShowTokenRefreshFailedMessage} from '#/data/store/slices/startup'
import {userPool} from '#/platform/userPool/userPool'

/** When the user pool refuses to renew the session, the sign-in options will say why the listener has to sign in again. */
export function useHubListener() {
  const dispatch = useAppDispatch()
  const isOnline = useAppSelector(state => Boolean(state.netInfo.isConnectedAndInternetReachable))
  useEffect(() => {
    if (!isOnline) return
    trace('HubListener Listen')
    const stop = userPool.onAuthEvent(({payload: {event}}) => {
      if (event === 'tokenRefresh') return
      if (event !== 'tokenRefresh_failure') return trace(`HubListener returned event ${event}`)
      warn('HubListener event tokenRefresh_failure : Token failed to refresh.')
      dispatch(setShowTokenRefreshFailedMessage(true))
    })
    return () => {
      trace('HubListener Remove')
      stop()
    }
  }, [dispatch, isOnline])
}

import {useEffect} from 'react'
import {trace, warn} from '#/core/logger/logger'
import {getUserIdSilently} from '#/data/session/currentUser'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {hasNetwork} from '#/data/store/selectors'
import {setShowTokenRefreshFailedMessage} from '#/data/store/slices/startup'
import {phone} from '#/platform/phone/phone'
import {userPool} from '#/platform/userPool/userPool'
import {resumeSession} from './customerSession'

/** When the user pool refuses to refresh the token, signs the user out and has the sign-in options explain why. */
export function useHubListener() {
  const dispatch = useAppDispatch()
  const isOnline = useAppSelector(hasNetwork)
  useEffect(() => {
    if (!isOnline) return
    trace('HubListener Listen')
    const stop = userPool.onAuthEvent(({payload: {event}}) => {
      if (event === 'tokenRefresh') return
      if (event !== 'tokenRefresh_failure') return trace(`HubListener returned event ${event}`)
      warn('HubListener event tokenRefresh_failure : Token failed to refresh.')
      dispatch(setShowTokenRefreshFailedMessage(true))
      // In the background, CustomerManager does this when the app returns.
      if (getUserIdSilently() && phone.appState() === 'active') void dispatch(resumeSession())
    })
    return () => {
      trace('HubListener Remove')
      stop()
    }
  }, [dispatch, isOnline])
}

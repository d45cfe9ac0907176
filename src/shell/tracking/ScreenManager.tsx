import {useEffect} from 'react'
import {recheckSession} from '#/data/session/freshUser'
import {useAppDispatch} from '#/data/store/hooks'
import {handleAppStateChange} from '#/navigation/currentScreen'
import {phone} from '#/platform/phone/phone'

/** Keeps `screen.appState` up to date. */
export function ScreenManager() {
  const dispatch = useAppDispatch()

  useEffect(() => {
    dispatch(handleAppStateChange(phone.appState()))
    return phone.onAppState(state => {
      // Recheck the session, also while CustomerManager is not mounted to do it.
      if (state === 'active') recheckSession()
      dispatch(handleAppStateChange(state))
    })
  }, [dispatch])

  return null
}

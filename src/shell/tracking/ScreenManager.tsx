import {useEffect} from 'react'
import {doubtSession} from '#/data/session/freshUser'
import {useAppDispatch} from '#/data/store/hooks'
import {handleAppStateChange} from '#/navigation/currentScreen'
import {phone} from '#/platform/phone/phone'

/** Keeps the record of whether the application is in front. */
export function ScreenManager() {
  const dispatch = useAppDispatch()

  useEffect(() => {
    dispatch(handleAppStateChange(phone.appState()))
    return phone.onAppState(state => {
      // Also before anybody follows the listener's record, which begins with the question.
      if (state === 'active') doubtSession()
      dispatch(handleAppStateChange(state))
    })
  }, [dispatch])

  return null
}

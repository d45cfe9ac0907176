import {useEffect} from 'react'
import {useAppDispatch} from '#/data/store/hooks'
import {handleAppStateChange} from '#/navigation/currentScreen'
import {phone} from '#/platform/phone/phone'

/** Keeps the record of whether the application is in front. */
export function ScreenManager() {
  const dispatch = useAppDispatch()

  useEffect(() => {
    dispatch(handleAppStateChange(phone.appState()))
    return phone.onAppState(state => dispatch(handleAppStateChange(state)))
  }, [dispatch])

  return null
}

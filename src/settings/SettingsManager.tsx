import {useEffect} from 'react'
import {deviceInfo} from '#/core/deviceInfo'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {hasNetwork} from '#/data/store/selectors'
import {resetData} from '#/data/store/slices/settings'
import {initSettings, sendUnsentSettings} from './settingsStore'

/** Keeps the listener's settings in the store as long as somebody is signed in. */
export function SettingsManager() {
  const dispatch = useAppDispatch()
  useEffect(() => {
    void dispatch(initSettings({isAtmosCompatible: deviceInfo.isAtmosCompatible}))
    return () => void dispatch(resetData())
  }, [dispatch])

  const isOnline = useAppSelector(hasNetwork)
  useEffect(() => {
    if (isOnline) void dispatch(sendUnsentSettings())
  }, [dispatch, isOnline])
  return null
}

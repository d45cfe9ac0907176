import {useEffect} from 'react'
import {deviceInfo} from '#/core/deviceInfo'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {resetData} from '#/data/store/slices/settings'
import {initSettings, sendUnsentSettings} from './settingsStore'

/** Keeps the listener's settings in the store as long as somebody is signed in. */
export function SettingsManager() {
  const dispatch = useAppDispatch()
  useEffect(() => {
    void dispatch(initSettings({isAtmosCompatible: deviceInfo.isAtmosCompatible}))
    return () => void dispatch(resetData())
  }, [dispatch])

  const isOffline = useAppSelector(state => state.netInfo.isOffline)
  useEffect(() => {
    if (!isOffline) void dispatch(sendUnsentSettings())
  }, [dispatch, isOffline])
  return null
}

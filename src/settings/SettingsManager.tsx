import {useEffect, useEffectEvent} from 'react'
import {deviceInfo} from '#/core/deviceInfo'
import {useRefetchOnReturn} from '#/core/hooks/useRefetchOnReturn'
import {SCREEN_SETTINGS_MAIN} from '#/data/screens'
import {initSettings, refreshSettings, sendUnsentSettings} from '#/data/settings/settingsStore'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {hasNetwork} from '#/data/store/selectors'

/** Keeps the user's settings in the store while they are signed in. */
export function SettingsManager() {
  const dispatch = useAppDispatch()
  useEffect(() => {
    void dispatch(initSettings({isAtmosCompatible: deviceInfo.isAtmosCompatible}))
  }, [dispatch])

  const isOnline = useAppSelector(hasNetwork)
  useEffect(() => {
    if (isOnline) void dispatch(sendUnsentSettings())
  }, [dispatch, isOnline])

  // Settings may have changed on another device.
  const refresh = () => dispatch(refreshSettings({isAtmosCompatible: deviceInfo.isAtmosCompatible}))
  useRefetchOnReturn(refresh)
  const refreshAtVisit = useEffectEvent(refresh)
  const isVisited = useAppSelector(state => state.screen.currentScreen === SCREEN_SETTINGS_MAIN)
  useEffect(() => {
    if (isVisited) void refreshAtVisit()
  }, [isVisited])
  return null
}

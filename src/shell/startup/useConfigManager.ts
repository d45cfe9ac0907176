import {useEffect, useState} from 'react'
import {trace} from '#/core/logger/logger'
import {fetchAndPersistConfig} from '#/data/config/remoteConfig'
import {setAppModeEnabled} from '#/data/store/actions/appMode'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {hasNetwork} from '#/data/store/selectors'

/** Fetches the remote configuration once, as soon as the internet is reachable, and applies its `app_mode_flag_enabled`. */
export function useConfigManager() {
  const dispatch = useAppDispatch()
  const config = useAppSelector(state => state.config)
  const isReachable = useAppSelector(hasNetwork)
  const [fetching, setFetching] = useState(false)
  const {app_mode_flag_enabled: hasAppModes} = config

  useEffect(() => {
    if (config.fetchedRemoteConfig || !isReachable || fetching) return
    setFetching(true)
    trace('[Config] fetching remote config...')
    void dispatch(fetchAndPersistConfig(config)).finally(() => setFetching(false))
  }, [config, isReachable, fetching, dispatch])

  useEffect(() => {
    trace('[Config] Config updated, setting feature flags')
    dispatch(setAppModeEnabled(hasAppModes))
  }, [hasAppModes, dispatch])
}

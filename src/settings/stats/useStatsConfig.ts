import {defaultConfig} from '#/core/config/defaults'
import {useAppSelector} from '#/data/store/hooks'

// What a replaced block of the configuration lacks is built in, but for the year.

export function useStatsConfig() {
  const configured = useAppSelector(state => state.config.listening_stats)
  return {...defaultConfig.listening_stats, year: undefined, ...configured}
}

export function useNewStatsConfig() {
  const configured = useAppSelector(state => state.config.new_listening_stats)
  return {...defaultConfig.new_listening_stats, year: undefined, ...configured}
}

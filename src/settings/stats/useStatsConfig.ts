import {defaultConfig} from '#/core/config/defaults'
import {useAppSelector} from '#/data/store/hooks'

// The remote configuration replaces a block as a whole, so missing keys fall back to the built-in ones, except for the year.

export function useStatsConfig() {
  const configured = useAppSelector(state => state.config.listening_stats)
  return {...defaultConfig.listening_stats, year: undefined, ...configured}
}

export function useNewStatsConfig() {
  const configured = useAppSelector(state => state.config.new_listening_stats)
  return {...defaultConfig.new_listening_stats, year: undefined, ...configured}
}

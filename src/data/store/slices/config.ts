import {type BrimolaConfig, defaultConfig} from '#/core/config/defaults'
import type {ActionsOf} from './ActionsOf'

export const CONFIG_SET_CONFIG = 'CONFIG_SET_CONFIG'

export type ConfigState = BrimolaConfig & {
  /** The remote configuration has been asked for in this run. */
  fetchedRemoteConfig?: boolean
}
export const initialState: ConfigState = {...defaultConfig}

export type ConfigAction = ActionsOf<{[CONFIG_SET_CONFIG]: Partial<ConfigState>}>

export const setConfig = (config: Partial<ConfigState>) => ({type: CONFIG_SET_CONFIG, payload: config}) as const

// Shallow on purpose: readers recognise a new value by its identity.
export function configReducer(state: ConfigState = initialState, action: ConfigAction): ConfigState {
  return action.type === CONFIG_SET_CONFIG ? {...state, ...action.payload} : state
}

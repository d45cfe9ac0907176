import {type BrimolaConfig, defaultConfig} from '#/core/config/defaults'
import type {ActionsOf} from './ActionsOf'

export const CONFIG_SET_CONFIG = 'CONFIG_SET_CONFIG'

export type ConfigState = BrimolaConfig & {
  /** The remote configuration has been requested since the app started, successfully or not. */
  fetchedRemoteConfig?: boolean
}
export const initialState: ConfigState = {...defaultConfig}

export type ConfigAction = ActionsOf<{[CONFIG_SET_CONFIG]: Partial<ConfigState>}>

export const setConfig = (config: Partial<ConfigState>) => ({type: CONFIG_SET_CONFIG, payload: config}) as const

// A shallow merge on purpose: unchanged values keep their identity, so that components don't re-render.
export function configReducer(state: ConfigState = initialState, action: ConfigAction): ConfigState {
  return action.type === CONFIG_SET_CONFIG ? {...state, ...action.payload} : state
}

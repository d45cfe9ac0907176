import type {WordmarkRecord} from '#/core/config/defaults'
import type {ActionsOf} from './ActionsOf'

export const REHYDRATE_WORDMARK = 'REHYDRATE_WORDMARK'
export const SET_WORDMARK = 'SET_WORDMARK'
export const SET_PREVIOUS_WORDMARK = 'SET_PREVIOUS_WORDMARK'
export const DISABLE_REHYDRATION = 'DISABLE_REHYDRATION'
export const SET_REGION_MODES = 'SET_REGION_MODES'

/** The selected home page, and the modes that the region allows. */
export const initialState = {
  selectedWordmark: null as WordmarkRecord | null,
  /** The home page selected before this one. */
  previousWordmark: null as WordmarkRecord | null,
  /** The user or a link has selected a home page since the app started, so the stored one must not replace it. */
  rehydrationDisabled: false,
  regionEnabledModes: [] as string[],
  region: null as string | null,
}
export type WordmarkState = typeof initialState

export type WordmarkAction = ActionsOf<{
  [REHYDRATE_WORDMARK]: {selectedWordmark: WordmarkRecord | null; previousWordmark: WordmarkRecord | null}
  [SET_WORDMARK]: {selectedWordmark: WordmarkRecord | null}
  [SET_PREVIOUS_WORDMARK]: {previousWordmark: WordmarkRecord | null}
  [DISABLE_REHYDRATION]: undefined
  [SET_REGION_MODES]: {regionEnabledModes: string[]; region: string | null}
}>

export const disableRehydration = () => ({type: DISABLE_REHYDRATION}) as const
export const setRegionModes = ({region = null, regionEnabledModes = []}: {region?: string | null; regionEnabledModes?: string[]}) =>
  ({type: SET_REGION_MODES, payload: {region, regionEnabledModes}}) as const

export function wordmarkReducer(state: WordmarkState = initialState, action: WordmarkAction): WordmarkState {
  switch (action.type) {
    case REHYDRATE_WORDMARK:
      return state.rehydrationDisabled ? state : {...state, ...action.payload, rehydrationDisabled: true}
    case SET_WORDMARK:
      return {...state, ...action.payload, rehydrationDisabled: true}
    case SET_PREVIOUS_WORDMARK:
    case SET_REGION_MODES:
      return {...state, ...action.payload}
    case DISABLE_REHYDRATION:
      return {...state, rehydrationDisabled: true}
    default:
      return state
  }
}

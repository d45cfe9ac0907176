import type {ActionsOf} from './ActionsOf'

export const SET_LINK_PROCESSING = 'SET_LINK_PROCESSING'

export const initialState = {
  /** An account is being linked or unlinked. */
  linkProcessing: false,
}
export type ThirdPartyState = typeof initialState

export type ThirdPartyAction = ActionsOf<{
  [SET_LINK_PROCESSING]: {linkProcessing: boolean}
}>

export const setLinkProcessing = (linkProcessing: boolean) => ({type: SET_LINK_PROCESSING, payload: {linkProcessing}}) as const

export function thirdPartyReducer(state: ThirdPartyState = initialState, action: ThirdPartyAction): ThirdPartyState {
  switch (action.type) {
    case SET_LINK_PROCESSING:
      return {...state, ...action.payload}
    default:
      return state
  }
}

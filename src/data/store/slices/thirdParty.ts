import type {ActionsOf} from './ActionsOf'

export const SET_THIRDPARTY_PROCESSING = 'SET_THIRDPARTY_PROCESSING'
export const SET_LINK_PROCESSING = 'SET_LINK_PROCESSING'

export const initialState = {
  /** A provider's identity token is being exchanged for a sign-in. */
  swapTokenProcessing: false,
  /** An account is being linked or unlinked. */
  linkProcessing: false,
}
export type ThirdPartyState = typeof initialState

export type ThirdPartyAction = ActionsOf<{
  [SET_THIRDPARTY_PROCESSING]: {swapTokenProcessing: boolean}
  [SET_LINK_PROCESSING]: {linkProcessing: boolean}
}>

export const setThirdPartyProcessing = (swapTokenProcessing: boolean) => ({type: SET_THIRDPARTY_PROCESSING, payload: {swapTokenProcessing}}) as const
export const setLinkProcessing = (linkProcessing: boolean) => ({type: SET_LINK_PROCESSING, payload: {linkProcessing}}) as const

export function thirdPartyReducer(state: ThirdPartyState = initialState, action: ThirdPartyAction): ThirdPartyState {
  switch (action.type) {
    case SET_THIRDPARTY_PROCESSING:
    case SET_LINK_PROCESSING:
      return {...state, ...action.payload}
    default:
      return state
  }
}

import type {NavigationProp} from '@react-navigation/native'
import type {ReactNode} from 'react'
import type {StyleProp, ViewStyle} from 'react-native'
import type {ScreenParams} from '#/navigation/screens'
import type {AppDispatch} from '../rootReducer'
import type {ActionsOf} from './ActionsOf'

// The only action type whose text differs from its name.
export const SET_MODAL = 'ADD_MODAL'
export const REMOVE_MODAL = 'REMOVE_MODAL'

export const MODAL_PRIORITY = {HIGH: 'MODAL_PRIORITY_HIGH', NORMAL: 'MODAL_PRIORITY_NORMAL'} as const

export type ModalEntry = {
  priority?: (typeof MODAL_PRIORITY)[keyof typeof MODAL_PRIORITY]
  /** Draws the whole modal. */
  render?: (host: {navigation: NavigationProp<ScreenParams>; dispatch: AppDispatch}) => ReactNode
  /** Draws what stands inside the host's dimmed overlay. */
  renderChild?: () => ReactNode
  /** Laid over the host's overlay. */
  style?: StyleProp<ViewStyle>
}

export type ModalState = {modals: Readonly<Record<string, ModalEntry>>}
export const initialState: ModalState = {modals: {}}

export type ModalAction = ActionsOf<{
  [SET_MODAL]: {key: string; modal: ModalEntry}
  [REMOVE_MODAL]: {key: string}
}>

export function modalReducer(state: ModalState = initialState, action: ModalAction): ModalState {
  switch (action.type) {
    // One modal at a time: a new one displaces whatever is shown.
    case SET_MODAL:
      return {modals: {[action.payload.key]: action.payload.modal}}
    case REMOVE_MODAL: {
      const {[action.payload.key]: _removed, ...modals} = state.modals
      return {modals}
    }
    default:
      return state
  }
}

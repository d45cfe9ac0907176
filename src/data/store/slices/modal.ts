import type {NavigationProp} from '@react-navigation/native'
import type {ReactNode} from 'react'
import type {StyleProp, ViewStyle} from 'react-native'
import type {ScreenParams} from '#/data/screens'
import type {AppDispatch} from '../rootReducer'
import type {ActionsOf} from './ActionsOf'

// The only action type whose text differs from its name.
export const SET_MODAL = 'ADD_MODAL'
export const REMOVE_MODAL = 'REMOVE_MODAL'
export const LET_GO_MODAL = 'LET_GO_MODAL'
export const CLEAR_MODALS = 'CLEAR_MODALS'

export type ModalEntry = {
  /** Its own, also when it is opened under the same key again. */
  id?: number
  /** Still drawn, but it no longer covers what lies below. */
  isLeaving?: boolean
  /** Stays when a link closes what hides the screen it leads to. */
  priority?: 'MODAL_PRIORITY_HIGH'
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
  [LET_GO_MODAL]: {id: number}
  [CLEAR_MODALS]: undefined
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
    case LET_GO_MODAL: {
      const {id} = action.payload
      return {modals: Object.fromEntries(Object.entries(state.modals).map(([key, modal]) => [key, modal.id === id ? {...modal, isLeaving: true} : modal]))}
    }
    case CLEAR_MODALS:
      return initialState
    default:
      return state
  }
}

/** Whether a modal lies over everything else. */
export const selectIsModalOpen = ({modal}: {modal: ModalState}): boolean => Object.values(modal.modals).some(({isLeaving}) => !isLeaving)

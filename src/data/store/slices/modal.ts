import type {NavigationProp} from '@react-navigation/native'
import type {ReactNode} from 'react'
import type {StyleProp, ViewStyle} from 'react-native'
import type {ScreenParams} from '#/data/screens'
import type {AppDispatch} from '../rootReducer'
import type {ActionsOf} from './ActionsOf'

// The only action type whose text differs from its name.
export const SET_MODAL = 'ADD_MODAL'
export const REMOVE_MODAL = 'REMOVE_MODAL'
export const START_CLOSING_MODAL = 'START_CLOSING_MODAL'
export const CLEAR_MODALS = 'CLEAR_MODALS'

export type ModalEntry = {
  /** Unique, even if a modal is opened again with the same key. */
  id?: number
  /** Still rendered for its closing animation, but the screen below is interactive again. */
  isClosing?: boolean
  /** Stays open when a link closes the other modals. */
  priority?: 'MODAL_PRIORITY_HIGH'
  /** Renders the whole modal. */
  render?: (host: {navigation: NavigationProp<ScreenParams>; dispatch: AppDispatch}) => ReactNode
  /** Renders the content of the host's dimmed overlay. */
  renderChild?: () => ReactNode
  /** Overrides the style of the host's overlay. */
  style?: StyleProp<ViewStyle>
}

export type ModalState = {modals: Readonly<Record<string, ModalEntry>>}
export const initialState: ModalState = {modals: {}}

export type ModalAction = ActionsOf<{
  [SET_MODAL]: {key: string; modal: ModalEntry}
  [REMOVE_MODAL]: {key: string}
  [START_CLOSING_MODAL]: {id: number}
  [CLEAR_MODALS]: undefined
}>

export function modalReducer(state: ModalState = initialState, action: ModalAction): ModalState {
  switch (action.type) {
    // Only one modal at a time: a new one replaces the current one.
    case SET_MODAL:
      return {modals: {[action.payload.key]: action.payload.modal}}
    case REMOVE_MODAL: {
      const {[action.payload.key]: _removed, ...modals} = state.modals
      return {modals}
    }
    case START_CLOSING_MODAL: {
      const {id} = action.payload
      return {modals: Object.fromEntries(Object.entries(state.modals).map(([key, modal]) => [key, modal.id === id ? {...modal, isClosing: true} : modal]))}
    }
    case CLEAR_MODALS:
      return initialState
    default:
      return state
  }
}

/** Ignores a modal that is closing. */
export const selectIsModalOpen = ({modal}: {modal: ModalState}): boolean => Object.values(modal.modals).some(({isClosing}) => !isClosing)

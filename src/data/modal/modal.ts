import {info} from '#/core/logger/logger'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import type {AppThunk} from '#/data/store/rootReducer'
import {type ModalEntry, REMOVE_MODAL, SET_MODAL} from '#/data/store/slices/modal'
import {createListeners} from '#/platform/listeners'

let lastId = 0

/** Opens a modal, which replaces the current one. */
export const setModal =
  (key: string, modal: ModalEntry): AppThunk =>
  dispatch => {
    info(`[Modal] Set ${key}`)
    trackEvent(EVENTS.MODAL_SET, {key})
    lastId += 1
    dispatch({type: SET_MODAL, payload: {key, modal: {...modal, id: lastId}}})
  }

/** Removes the modal with this key. With an `id`, does nothing if another modal was opened with the same key since. */
export const removeModal =
  (key: string, id?: number): AppThunk =>
  (dispatch, getState) => {
    if (id !== undefined && getState().modal.modals[key]?.id !== id) return
    info(`[Modal] Remove ${key}`)
    trackEvent(EVENTS.MODAL_REMOVE, {key})
    dispatch({type: REMOVE_MODAL, payload: {key}})
  }

/** Notifies the modals that screens render themselves, outside this store. */
export const onClearScreen = createListeners()

/** Closes the modals that would cover the screen that a link opens. Modals with priority stay. */
export const clearScreen = (): AppThunk => (dispatch, getState) => {
  onClearScreen.notify()
  for (const [key, {priority}] of Object.entries(getState().modal.modals)) if (!priority) dispatch(removeModal(key))
}

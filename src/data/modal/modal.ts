import {info} from '#/core/logger/logger'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import type {AsyncAction} from '#/data/store/rootReducer'
import {type ModalEntry, REMOVE_MODAL, SET_MODAL} from '#/data/store/slices/modal'
import {createListeners} from '#/platform/listeners'

let opened = 0

/** Puts a modal on screen under its key, in place of the one shown. */
export const setModal =
  (key: string, modal: ModalEntry): AsyncAction<void> =>
  dispatch => {
    info(`[Modal] Set ${key}`)
    trackEvent(EVENTS.MODAL_SET, {key})
    opened += 1
    dispatch({type: SET_MODAL, payload: {key, modal: {...modal, id: opened}}})
  }

/** Takes the modal away if it is the one of this key; with an `id` only if it has not been opened again since. */
export const removeModal =
  (key: string, id?: number): AsyncAction<void> =>
  (dispatch, getState) => {
    if (id !== undefined && getState().modal.modals[key]?.id !== id) return
    info(`[Modal] Remove ${key}`)
    trackEvent(EVENTS.MODAL_REMOVE, {key})
    dispatch({type: REMOVE_MODAL, payload: {key}})
  }

/** Told to the modals that screens open by themselves. */
export const clearances = createListeners()

/** What the listener had open would hide the screen that they come for. What has priority is still true there. */
export const clearScreen = (): AsyncAction<void> => (dispatch, getState) => {
  clearances.notify()
  for (const [key, {priority}] of Object.entries(getState().modal.modals)) if (!priority) dispatch(removeModal(key))
}

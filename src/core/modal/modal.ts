import {EVENTS} from '#/core/analytics/events'
import {trackEvent} from '#/core/analytics/track'
import {info} from '#/core/logger/logger'
import type {AsyncAction} from '#/data/store/rootReducer'
import {type ModalEntry, REMOVE_MODAL, SET_MODAL} from '#/data/store/slices/modal'

/** Puts a modal on screen under its key, in place of the one shown. */
export const setModal =
  (key: string, modal: ModalEntry): AsyncAction<void> =>
  dispatch => {
    info(`[Modal] Set ${key}`)
    trackEvent(EVENTS.MODAL_SET, {key})
    dispatch({type: SET_MODAL, payload: {key, modal}})
  }

/** Takes the modal away if it is the one of this key. */
export const removeModal =
  (key: string): AsyncAction<void> =>
  dispatch => {
    info(`[Modal] Remove ${key}`)
    trackEvent(EVENTS.MODAL_REMOVE, {key})
    dispatch({type: REMOVE_MODAL, payload: {key}})
  }

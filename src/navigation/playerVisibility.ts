import {createInteractionHandle} from '#/core/interactions'
import {ATMOS_INFO_MODAL_KEY, OVERFLOW_MODAL_KEY, PLAYER_SPEED_MODAL_KEY, SLEEPTIMER_MODAL_KEY} from '#/core/names/modalKeys'
import {removeModal} from '#/data/modal/modal'
import {SCREEN_PLAYER} from '#/data/screens'
import type {AsyncAction} from '#/data/store/rootReducer'
import {AUDIOPLAYER_SET_PLAYER_VISIBILITY} from '#/data/store/slices/audioPlayer'
import {PlayerControl} from '#/platform/player/playerControl'

const SHEETS = [OVERFLOW_MODAL_KEY, PLAYER_SPEED_MODAL_KEY, SLEEPTIMER_MODAL_KEY, ATMOS_INFO_MODAL_KEY]

/** Without the player they would stand over a screen that has nothing to do with them. While it is lowered, what is open was opened elsewhere. */
export const closePlayerSheets = (): AsyncAction<void> => (dispatch, getState) => {
  if (!getState().audioPlayer.playerVisible) return
  for (const key of SHEETS) if (getState().modal.modals[key]) dispatch(removeModal(key))
}

/** Raises or lowers the full player, with what was opened from it. */
export const setPlayerVisibility =
  (playerVisible: boolean): AsyncAction<void> =>
  (dispatch, getState) => {
    const {presentationMode, playerVisible: wasVisible} = getState().audioPlayer
    if (playerVisible !== wasVisible) {
      // The player's screen clears it when it has come to rest.
      createInteractionHandle(SCREEN_PLAYER)
      if (!playerVisible) dispatch(closePlayerSheets())
      dispatch({type: AUDIOPLAYER_SET_PLAYER_VISIBILITY, payload: {playerVisible}})
    }
    if (playerVisible || presentationMode === 'fullscreen') PlayerControl.minimize()
  }

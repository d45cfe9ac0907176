import {createInteractionHandle} from '#/core/interactions'
import {ATMOS_INFO_MODAL_KEY, OVERFLOW_MODAL_KEY, PLAYER_SPEED_MODAL_KEY, SLEEPTIMER_MODAL_KEY} from '#/core/names/modalKeys'
import {removeModal} from '#/data/modal/modal'
import {SCREEN_PLAYER} from '#/data/screens'
import type {AppThunk} from '#/data/store/rootReducer'
import {AUDIOPLAYER_SET_PLAYER_VISIBILITY} from '#/data/store/slices/audioPlayer'
import {PlayerControl} from '#/platform/player/playerControl'

const SHEETS = [OVERFLOW_MODAL_KEY, PLAYER_SPEED_MODAL_KEY, SLEEPTIMER_MODAL_KEY, ATMOS_INFO_MODAL_KEY]

/** Closes the sheets that belong to the player. While the player is hidden, an open sheet belongs to another screen and stays. */
export const closePlayerSheets = (): AppThunk => (dispatch, getState) => {
  if (!getState().audioPlayer.playerVisible) return
  for (const key of SHEETS) if (getState().modal.modals[key]) dispatch(removeModal(key))
}

/** Shows or hides the full-screen player and its sheets. */
export const setPlayerVisibility =
  (playerVisible: boolean): AppThunk =>
  (dispatch, getState) => {
    const {presentationMode, playerVisible: wasVisible} = getState().audioPlayer
    if (playerVisible !== wasVisible) {
      // The player screen clears the handle at the end of the animation.
      createInteractionHandle(SCREEN_PLAYER)
      if (!playerVisible) dispatch(closePlayerSheets())
      dispatch({type: AUDIOPLAYER_SET_PLAYER_VISIBILITY, payload: {playerVisible}})
    }
    if (playerVisible || presentationMode === 'fullscreen') PlayerControl.minimize()
  }

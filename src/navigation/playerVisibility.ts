import {createInteractionHandle} from '#/core/interactions'
import type {AsyncAction} from '#/data/store/rootReducer'
import {AUDIOPLAYER_SET_PLAYER_VISIBILITY} from '#/data/store/slices/audioPlayer'
import {PlayerControl} from '#/platform/player/playerControl'
import {SCREEN_PLAYER} from './screens'

/** Raises or lowers the full player. */
export const setPlayerVisibility =
  (playerVisible: boolean): AsyncAction<void> =>
  (dispatch, getState) => {
    const {presentationMode, playerVisible: wasVisible} = getState().audioPlayer
    if (playerVisible !== wasVisible) {
      // The player's screen clears it when it has come to rest.
      createInteractionHandle(SCREEN_PLAYER)
      dispatch({type: AUDIOPLAYER_SET_PLAYER_VISIBILITY, payload: {playerVisible}})
    }
    if (playerVisible || presentationMode === 'fullscreen') PlayerControl.minimize()
  }

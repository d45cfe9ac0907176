import {useEffect} from 'react'
import {useAppDispatch} from '#/data/store/hooks'
import type {AppThunk} from '#/data/store/rootReducer'
import {setPlayerVisibility} from '#/navigation/playerVisibility'
import {phone} from '#/platform/phone/phone'
import {minimize} from '#/playback/player/adapter'

const stepBack: AppThunk<boolean> = (dispatch, getState) => {
  const {playerVisible, presentationMode} = getState().audioPlayer
  if (playerVisible && presentationMode === 'fullscreen') minimize()
  else if (playerVisible) dispatch(setPlayerVisibility(false))
  return playerVisible
}

/**
 * Android's back button first leaves full screen, then closes the player. Registered on mount, as handlers run newest first: a modal that opens
 * later takes precedence.
 */
export function useBackPress() {
  const dispatch = useAppDispatch()
  useEffect(() => phone.onBack(() => dispatch(stepBack)), [dispatch])
}

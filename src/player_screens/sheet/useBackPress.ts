import {useEffect} from 'react'
import {useAppDispatch} from '#/data/store/hooks'
import type {AsyncAction} from '#/data/store/rootReducer'
import {setPlayerVisibility} from '#/navigation/playerVisibility'
import {phone} from '#/platform/phone/phone'

const lowerPlayer: AsyncAction<boolean> = (dispatch, getState) => {
  const {playerVisible} = getState().audioPlayer
  if (playerVisible) dispatch(setPlayerVisibility(false))
  return playerVisible
}

/** Android's back button lowers the player before it goes back. It listens as long as the sheet exists: a modal, which opens later, is asked first. */
export function useBackPress() {
  const dispatch = useAppDispatch()
  useEffect(() => phone.onBack(() => dispatch(lowerPlayer)), [dispatch])
}

import {type NavigationProp, useNavigation} from '@react-navigation/native'
import {useCallback, useMemo} from 'react'
import type {ScreenParams} from '#/data/screens'
import {useAppDispatch} from '#/data/store/hooks'
import type {AsyncAction} from '#/data/store/rootReducer'
import {setPlayerVisibility} from './playerVisibility'

export type BrimolaNavigation = NavigationProp<ScreenParams>

/** Asks when it is needed: every card of a screen navigates, and none has to be drawn again when the player shows. It may still be rising. */
const lowerPlayer: AsyncAction<void> = (dispatch, getState) => {
  if (getState().audioPlayer.playerVisible) dispatch(setPlayerVisibility(false))
}

/** The navigation of the calling screen. Going to another screen lowers the full-screen player, which would hide it. */
export function useBrimolaNavigation(): BrimolaNavigation {
  const navigation = useNavigation<BrimolaNavigation>()
  const dispatch = useAppDispatch()

  const navigate = useCallback(
    (...to: Parameters<typeof navigation.navigate>) => {
      dispatch(lowerPlayer)
      navigation.navigate(...to)
    },
    [navigation, dispatch],
  )
  const goBack = useCallback(() => navigation.goBack(), [navigation])

  return useMemo(() => ({...navigation, navigate, goBack}) as BrimolaNavigation, [navigation, navigate, goBack])
}

import {type NavigationProp, type ParamListBase, useNavigation} from '@react-navigation/native'
import {useCallback, useMemo} from 'react'
import {SCREEN_PLAYER} from '#/core/names/routes'
import {useAppDispatch} from '#/data/store/hooks'
import type {AsyncAction, RootState} from '#/data/store/rootReducer'
import {setPlayerVisibility} from '#/playback/player/visibility'

export type BrimolaNavigation = NavigationProp<ParamListBase>

type Navigate = (name: string, params?: object, options?: {merge?: boolean; pop?: boolean}) => void

export const isPlayerScreen = (state: RootState): boolean => state.screen.currentScreen === SCREEN_PLAYER

/** Asks when it is needed: every card of a screen navigates, and none has to be drawn again when the player shows. */
const lowerPlayer: AsyncAction<void> = (dispatch, getState) => {
  if (isPlayerScreen(getState())) void dispatch(setPlayerVisibility(false))
}

/** The navigation of the calling screen. Going to another screen lowers the full-screen player, which would hide it. */
export function useBrimolaNavigation(): BrimolaNavigation {
  const navigation = useNavigation<BrimolaNavigation>()
  const dispatch = useAppDispatch()

  const navigate = useCallback<Navigate>(
    (name, params, options) => {
      dispatch(lowerPlayer)
      return navigation.navigate(name, params, options)
    },
    [navigation, dispatch],
  )
  const goBack = useCallback(() => navigation.goBack(), [navigation])

  return useMemo(() => ({...navigation, navigate, goBack}) as BrimolaNavigation, [navigation, navigate, goBack])
}

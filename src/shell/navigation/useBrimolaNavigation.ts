import {type NavigationProp, type ParamListBase, useNavigation} from '@react-navigation/native'
import {useCallback, useMemo} from 'react'
import {SCREEN_PLAYER} from '#/core/names/routes'
import {useAppDispatch, useSelectorRef} from '#/data/store/hooks'
import type {RootState} from '#/data/store/rootReducer'
import {setPlayerVisibility} from '#/playback/player/visibility'

export type BrimolaNavigation = NavigationProp<ParamListBase>

type Navigate = (name: string, params?: object, options?: {merge?: boolean; pop?: boolean}) => void

export const isPlayerScreen = (state: RootState): boolean => state.screen.currentScreen === SCREEN_PLAYER

/** The navigation of the calling screen. Going to another screen lowers the full-screen player, which would hide it. */
export function useBrimolaNavigation(): BrimolaNavigation {
  const navigation = useNavigation<BrimolaNavigation>()
  const dispatch = useAppDispatch()
  const isPlayerShown = useSelectorRef(isPlayerScreen)

  const navigate = useCallback<Navigate>(
    (name, params, options) => {
      if (isPlayerShown.current) void dispatch(setPlayerVisibility(false))
      return navigation.navigate(name, params, options)
    },
    [navigation, dispatch, isPlayerShown],
  )
  const goBack = useCallback(() => navigation.goBack(), [navigation])

  return useMemo(() => ({...navigation, navigate, goBack}) as BrimolaNavigation, [navigation, navigate, goBack])
}

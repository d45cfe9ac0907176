import {type NavigationProp, useNavigation} from '@react-navigation/native'
import {useCallback, useMemo} from 'react'
import type {ScreenParams} from '#/data/screens'
import {useAppDispatch} from '#/data/store/hooks'
import type {AppThunk} from '#/data/store/rootReducer'
import {setPlayerVisibility} from './playerVisibility'

export type BrimolaNavigation = NavigationProp<ScreenParams>

/** Reads the store here instead of with a selector, because every card uses this hook and would re-render whenever the player opens or closes. */
const lowerPlayer: AppThunk = (dispatch, getState) => {
  if (getState().audioPlayer.playerVisible) dispatch(setPlayerVisibility(false))
}

/** Like `useNavigation`, but `navigate` also hides the full-screen player, which would cover the new screen. */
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

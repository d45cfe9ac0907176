import {useIsFocused, useNavigation} from '@react-navigation/native'
import type {NativeStackNavigationProp} from '@react-navigation/native-stack'
import {useEffect, useRef} from 'react'
import {clearInteractionHandle, runAfterInteractions} from '#/core/interactions'
import type {TrackedScreen} from '#/data/analytics/track'
import type {ScreenParams} from '#/data/screens'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {phone} from '#/platform/phone/phone'
import {setCurrentScreen} from './currentScreen'

/** Sets the calling screen as the current one each time it becomes visible, after the transition has ended. */
export function useCurrentScreen(name: TrackedScreen, onRecorded: () => void = () => {}) {
  const dispatch = useAppDispatch()
  const navigation = useNavigation<NativeStackNavigationProp<ScreenParams>>()
  const isFocused = useIsFocused()
  const playerVisible = useAppSelector(state => state.audioPlayer.playerVisible)
  const latest = useRef(onRecorded)
  useEffect(() => {
    latest.current = onRecorded
  })

  useEffect(() => navigation.addListener('transitionEnd', () => clearInteractionHandle(name)), [navigation, name])

  // In the browser the stack has no `transitionEnd` event, so the focus counts as the end.
  useEffect(() => {
    if (isFocused && !phone.nativeAnimations) clearInteractionHandle(name)
  }, [isFocused, name])

  useEffect(() => {
    if (!isFocused || playerVisible) return
    return runAfterInteractions(() => {
      latest.current()
      void dispatch(setCurrentScreen(name))
    })
  }, [dispatch, isFocused, playerVisible, name])
}

import {useEffect} from 'react'
import {trace} from '#/core/logger/logger'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import type {AsyncAction} from '#/data/store/rootReducer'
import {isVideoInView} from '#/data/store/selectors'
import {setPresentationMode} from '#/data/store/slices/audioPlayer'
import type {Turned} from '#/platform/phone/contract'
import {phone} from '#/platform/phone/phone'
import {fullScreen, minimize} from '#/playback/player/adapter'

/** A video in view fills the screen while the phone is held sideways. Draws nothing, and feels for turns only then. */
export function AutoRotate() {
  const dispatch = useAppDispatch()
  const isInView = useAppSelector(isVideoInView)
  useEffect(() => (isInView ? phone.onTurned(to => void dispatch(turnVideo(to))) : undefined), [dispatch, isInView])
  // The next episode has no picture, or a receiver has taken over.
  const isLeftOver = useAppSelector(({audioPlayer}) => audioPlayer.presentationMode === 'fullscreen' && !audioPlayer.displayVideo)
  useEffect(() => {
    if (isLeftOver) minimize()
  }, [isLeftOver])
  useEffect(() => {
    const isIpad = phone.model.includes('iPad')
    trace(`[AutoRotate] Device model is "${phone.model}", iPad: ${isIpad}`)
    // There a paused video turns too.
    if (isIpad) dispatch(setPresentationMode('inline'))
  }, [dispatch])
  return null
}

const turnVideo =
  (to: Turned): AsyncAction =>
  async (_dispatch, getState) => {
    if (phone.os === 'android' && !(await phone.autoRotate())) return
    if (!isVideoInView(getState())) return
    const {presentationMode, isPlaying} = getState().audioPlayer
    if (to === 'portrait') {
      if (presentationMode === 'fullscreen') minimize()
    } else if (presentationMode === 'inline' || (presentationMode === null && isPlaying)) fullScreen()
  }

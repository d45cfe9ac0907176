import {useEffect} from 'react'
import {trace} from '#/core/logger/logger'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import type {AppThunk} from '#/data/store/rootReducer'
import {isVideoInView} from '#/data/store/selectors'
import {setPresentationMode} from '#/data/store/slices/audioPlayer'
import type {Turned} from '#/platform/phone/contract'
import {phone} from '#/platform/phone/phone'
import {fullScreen, minimize} from '#/playback/player/adapter'

/** Switches a visible video to full screen while the phone is held sideways. Only then does it use the orientation sensor. */
export function AutoRotate() {
  const dispatch = useAppDispatch()
  const isInView = useAppSelector(isVideoInView)
  useEffect(() => (isInView ? phone.onTurned(to => void dispatch(turnVideo(to))) : undefined), [dispatch, isInView])
  // Leave full screen when the next episode has no video, or casting has started.
  const isFullscreenWithoutVideo = useAppSelector(({audioPlayer}) => audioPlayer.presentationMode === 'fullscreen' && !audioPlayer.displayVideo)
  useEffect(() => {
    if (isFullscreenWithoutVideo) minimize()
  }, [isFullscreenWithoutVideo])
  useEffect(() => {
    const isIpad = phone.model.includes('iPad')
    trace(`[AutoRotate] Device model is "${phone.model}", iPad: ${isIpad}`)
    // On iPads a paused video rotates too.
    if (isIpad) dispatch(setPresentationMode('inline'))
  }, [dispatch])
  return null
}

const turnVideo =
  (to: Turned): AppThunk<Promise<void>> =>
  async (_dispatch, getState) => {
    if (phone.os === 'android' && !(await phone.autoRotate())) return
    if (!isVideoInView(getState())) return
    const {presentationMode, isPlaying} = getState().audioPlayer
    if (to === 'portrait') {
      if (presentationMode === 'fullscreen') minimize()
    } else if (presentationMode === 'inline' || (presentationMode === null && isPlaying)) fullScreen()
  }

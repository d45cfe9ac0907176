/*
 * Combines the wish to play, the episode's state in the store and the events of the video view
 * into one set of values for the screen. Presses, lock screen commands, the end of the video and
 * errors all act by setting shouldPlay; isPlaying is derived from it and never set directly.
 * Loading, size and position follow the view's events.
 */
import {useFocusEffect} from '@react-navigation/native'
import {useCallback, useContext, useEffect, useRef, useState} from 'react'
import {errorText, trace} from '#/core/logger/logger'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {isPaused} from '#/data/store/selectors'
import {ToastContext} from '#/design/toasts/contexts'
import type {VideoError, VideoViewHandle, VideoViewProps} from '#/platform/player/contract'
import {pauseForVideo} from '#/playback/player/entry'

type Loaded = Parameters<NonNullable<VideoViewProps['onLoad']>>[0]

const NOTHING_LOADED: Loaded = {duration: 0, naturalSize: {width: 0, height: 0}}

/** State of a video with its own player. It pauses while an episode plays or another screen is open; otherwise the lock screen controls it. */
export function useHeroVideo({isInFront}: {isInFront: boolean}) {
  const dispatch = useAppDispatch()
  const {showToastNotification} = useContext(ToastContext)
  const isEpisodePaused = useAppSelector(isPaused)
  const view = useRef<VideoViewHandle>(null)
  const [shouldPlay, setShouldPlay] = useState(true)
  const [isLoading, setIsLoading] = useState(false)
  const [{duration, naturalSize}, setLoaded] = useState(NOTHING_LOADED)
  const [position, setPosition] = useState(0)
  /** Used as a key, to remount the player after an error. */
  const [attempt, setAttempt] = useState(0)
  const [hasFailed, setHasFailed] = useState(false)
  // Derived on every render, so an episode that starts playing pauses the video in that same
  // render, before any effect runs.
  const isPlaying = shouldPlay && isEpisodePaused

  // The callback does nothing on focus; its clean-up drops the wish on blur, so coming back does
  // not restart the video.
  useFocusEffect(useCallback(() => () => setShouldPlay(false), []))
  // Playing an episode stops the video, and it does not resume when the episode ends.
  useEffect(() => {
    if (isEpisodePaused) return () => setShouldPlay(false)
  }, [isEpisodePaused])

  const playPause = () => {
    // An episode that is playing must be paused too, or isPlaying would stay false despite the new
    // wish.
    if (!isPlaying) void dispatch(pauseForVideo())
    if (hasFailed) setAttempt(attempt + 1)
    setHasFailed(false)
    setShouldPlay(!isPlaying)
  }
  const seek = (seconds: number) => {
    // With a duration of 100, a seek to 110 goes to 100 and one to -5 goes to 0.
    const target = Math.min(Math.max(seconds, 0), duration)
    view.current?.seek(target)
    setPosition(target)
  }

  const events = {
    onLoadStart() {
      setIsLoading(true)
      trace('[Video] - onLoadStart')
    },
    onLoad(loaded: Loaded) {
      setIsLoading(false)
      setLoaded(loaded)
      // A remounted player starts over, so the old position must not stay on the seek bar.
      setPosition(0)
      trace(`[Video] - onLoad: ${JSON.stringify(loaded)}`)
    },
    // Replaces only the size; the duration from onLoad is kept.
    onResize: (naturalSize: Loaded['naturalSize']) => setLoaded(loaded => ({...loaded, naturalSize})),
    onProgress: ({currentTime}: {currentTime: number}) => setPosition(currentTime),
    onEnd: () => setShouldPlay(false),
    onError({error}: {error: VideoError}) {
      trace(`[Video] - onError: ${errorText(error.reason ?? error.localizedDescription)}`)
      showToastNotification({type: 'error', text: error.localizedDescription, key: 'hero-video-error'})
      setIsLoading(false)
      setHasFailed(true)
      setShouldPlay(false)
    },
    onCommand: (player: {isPlaying: boolean}) => setShouldPlay(player.isPlaying),
  }
  // Commands are refused while an episode plays or another screen is in front.
  return {view, events, takesCommands: isInFront && isEpisodePaused, attempt, isPlaying, isLoading, duration, naturalSize, position, playPause, seek}
}

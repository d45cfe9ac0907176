/*
 * Holds the playback state of a film and the handlers that change it. What the user wants and
 * whether an episode is heard are kept apart, and the film plays only when both allow it. The view
 * reports back through events, while playPause and seek carry the user's presses; all of them meet
 * in the same few state values.
 */
import {useFocusEffect} from '@react-navigation/native'
import {useCallback, useContext, useEffect, useRef, useState} from 'react'
import {errorText, trace} from '#/core/logger/logger'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {isPaused} from '#/data/store/selectors'
import {ToastContext} from '#/design/toasts/contexts'
import type {VideoError, VideoViewHandle, VideoViewProps} from '#/platform/player/contract'
import {makeWayForFilm} from '#/playback/player/entry'

type Loaded = Parameters<NonNullable<VideoViewProps['onLoad']>>[0]

/**
 * A zero duration also limits seek to 0 until onLoad has run.
 */
const NOTHING_LOADED: Loaded = {duration: 0, naturalSize: {width: 0, height: 0}}

/** A film with a player of its own. It pauses while an episode is heard, or another page is in front; otherwise the lock screen is its own too. */
export function useFilm({isInFront}: {isInFront: boolean}) {
  const dispatch = useAppDispatch()
  const {showToastNotification} = useContext(ToastContext)
  const isQuiet = useAppSelector(isPaused)
  const view = useRef<VideoViewHandle>(null)
  // Starts as true, so the film begins without a press if no episode is heard.
  const [isWanted, setIsWanted] = useState(true)
  const [isLoading, setIsLoading] = useState(false)
  const [{duration, naturalSize}, setLoaded] = useState(NOTHING_LOADED)
  const [position, setPosition] = useState(0)
  /** After a failure the next one begins anew. */
  const [attempt, setAttempt] = useState(0)
  const [hasFailed, setHasFailed] = useState(false)
  const isPlaying = isWanted && isQuiet

  useFocusEffect(useCallback(() => () => setIsWanted(false), []))
  // Whoever starts an episode has finished with the film, also once that episode ends.
  useEffect(() => {
    // The clean-up runs when isQuiet turns false, that is, when an episode starts. The opposite
    // change returns no clean-up to run, so a wish set by playPause survives while the episode is
    // being silenced.
    if (isQuiet) return () => setIsWanted(false)
  }, [isQuiet])

  const playPause = () => {
    if (!isPlaying) void dispatch(makeWayForFilm())
    if (hasFailed) setAttempt(attempt + 1)
    setHasFailed(false)
    setIsWanted(!isPlaying)
  }
  // The new position is set at once, without waiting for the next progress event.
  const seek = (seconds: number) => {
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
      setPosition(0)
      trace(`[Video] - onLoad: ${JSON.stringify(loaded)}`)
    },
    onProgress: ({currentTime}: {currentTime: number}) => setPosition(currentTime),
    onEnd: () => setIsWanted(false),
    // Dropping the wish here keeps the film stopped until playPause is called, which then also
    // raises attempt.
    onError({error}: {error: VideoError}) {
      trace(`[Video] - onError: ${errorText(error.reason ?? error.localizedDescription)}`)
      showToastNotification({type: 'error', text: error.localizedDescription, key: 'hero-video-error'})
      setIsLoading(false)
      setHasFailed(true)
      setIsWanted(false)
    },
    onCommand: (film: {isPlaying: boolean}) => setIsWanted(film.isPlaying),
  }
  return {view, events, takesCommands: isInFront && isQuiet, attempt, isPlaying, isLoading, duration, naturalSize, position, playPause, seek}
}

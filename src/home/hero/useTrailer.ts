import {useEffect, useEffectEvent, useReducer, useRef} from 'react'
import {warn} from '#/core/logger/logger'
import {FEATURE_FLAGS, getBrazeFeatureFlag, logBrazeFeatureFlagImpression, useFlags} from '#/data/featureFlags'
import {SCREEN_HOME} from '#/data/screens'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {isOnline, isPaused} from '#/data/store/selectors'
import {steadyNow} from '#/platform/clock/clock'
import {pauseForVideo} from '#/playback/player/entry'
import {changeTrailer, NO_TRAILER} from './trailer'

export const AUTOPLAY_AFTER_MS = 2500
const DOUBLE_TAP_MS = 750
const PAUSE_TIMEOUT_MS = 3000

const isAutoplaySwitchedOn = () => getBrazeFeatureFlag(FEATURE_FLAGS.AUTOPLAY_HERO)?.enabled === true
const useHeroAutoplay = () => useFlags(isAutoplaySwitchedOn)

/** The trailer of a hero card. It starts on a press or after a countdown, and stops when other audio starts or the card is no longer active. */
export function useTrailer({uri, isActive}: {uri?: string; isActive: boolean}) {
  const dispatch = useAppDispatch()
  const [trailer, updateTrailer] = useReducer(changeTrailer, NO_TRAILER)
  const isPlayerPaused = useAppSelector(isPaused)
  const isFocused = useAppSelector(state => state.screen.currentScreen === SCREEN_HOME) && isActive
  const mayCountDown = useAppSelector(state => isOnline(state) && !state.carplay.connected)
  const isAutoplay = useHeroAutoplay()
  const mayPlay = isFocused && isPlayerPaused

  useEffect(() => updateTrailer({type: 'conditions', mayPlay, isFocused}), [mayPlay, isFocused])

  const countDown = () => {
    if (uri && isAutoplay && mayPlay && mayCountDown) updateTrailer({type: 'countdown', until: steadyNow() + AUTOPLAY_AFTER_MS})
  }

  // Once each time the card becomes active.
  const hasCountedDown = useRef(false)
  const startFirstCountdown = useEffectEvent(() => {
    hasCountedDown.current = true
    logBrazeFeatureFlagImpression(FEATURE_FLAGS.AUTOPLAY_HERO)
    countDown()
  })
  useEffect(() => {
    if (!isActive) hasCountedDown.current = false
    else if (uri && isAutoplay && mayPlay && !hasCountedDown.current) startFirstCountdown()
  }, [uri, isActive, isAutoplay, mayPlay])

  const {autoplayAt, isWaitingForPause} = trailer
  const autoplay = useEffectEvent(() => updateTrailer(mayCountDown ? {type: 'autoplay'} : {type: 'stop'}))
  useEffect(() => {
    if (autoplayAt === null) return
    const timer = setTimeout(() => autoplay(), autoplayAt - steadyNow())
    return () => clearTimeout(timer)
  }, [autoplayAt])

  // If the episode can't be paused, give up. Otherwise the trailer would start when the episode ends.
  useEffect(() => {
    if (!isWaitingForPause) return
    const timer = setTimeout(() => {
      warn('Hero -> onPlayPause -> pause: the player plays on')
      updateTrailer({type: 'stop'})
    }, PAUSE_TIMEOUT_MS)
    return () => clearTimeout(timer)
  }, [isWaitingForPause])

  const pressedAt = useRef(0)
  const playPause = () => {
    const now = steadyNow()
    const hasStarted = trailer.isShown || isWaitingForPause
    if (!isFocused || (hasStarted && now - pressedAt.current < DOUBLE_TAP_MS)) return
    pressedAt.current = now
    updateTrailer({type: 'press', isPlayerPaused})
    if (!trailer.isShown) void dispatch(pauseForVideo())
  }

  return {
    uri,
    // Derived here, so that the trailer stops in the same render. The effect above would be one render late.
    ...(mayPlay || isWaitingForPause ? trailer : NO_TRAILER),
    isAutoplay,
    playPause,
    countDown,
    mute: () => updateTrailer({type: 'mute'}),
    stop: () => updateTrailer({type: 'stop'}),
    scrollAway: () => updateTrailer({type: 'scrolledAway'}),
  }
}

export type TrailerControls = ReturnType<typeof useTrailer>

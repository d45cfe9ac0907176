import {useEffect, useEffectEvent, useReducer, useRef} from 'react'
import {warn} from '#/core/logger/logger'
import {FEATURE_FLAGS, getBrazeFeatureFlag, logBrazeFeatureFlagImpression, useFlags} from '#/data/featureFlags'
import {SCREEN_HOME} from '#/data/screens'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {isOnline, isPaused} from '#/data/store/selectors'
import {steadyNow} from '#/platform/clock/clock'
import {makeWayForFilm} from '#/playback/player/entry'
import {changeTrailer, NO_TRAILER} from './trailer'

export const AUTOPLAY_AFTER_MS = 2500
const ONE_PRESS_MS = 750
const SILENCE_WITHIN_MS = 3000

const isAutoplaySwitchedOn = () => getBrazeFeatureFlag(FEATURE_FLAGS.AUTOPLAY_HERO)?.enabled === true
const useHeroAutoplay = () => useFlags(isAutoplaySwitchedOn)

/** The trailer of one card. It starts by a press or after a countdown, and gives way to whatever else is heard or seen. */
export function useTrailer({uri, isActive}: {uri?: string; isActive: boolean}) {
  const dispatch = useAppDispatch()
  const [trailer, tell] = useReducer(changeTrailer, NO_TRAILER)
  const isQuiet = useAppSelector(isPaused)
  const isInFront = useAppSelector(state => state.screen.currentScreen === SCREEN_HOME) && isActive
  const mayCountDown = useAppSelector(state => isOnline(state) && !state.carplay.connected)
  const isAutoplay = useHeroAutoplay()
  const mayPlay = isInFront && isQuiet

  useEffect(() => tell({type: 'surroundings', mayPlay, isInFront}), [mayPlay, isInFront])

  const countDown = () => {
    if (uri && isAutoplay && mayPlay && mayCountDown) tell({type: 'countdown', until: steadyNow() + AUTOPLAY_AFTER_MS})
  }

  // Once each time the card comes to the front.
  const hasAsked = useRef(false)
  const ask = useEffectEvent(() => {
    hasAsked.current = true
    logBrazeFeatureFlagImpression(FEATURE_FLAGS.AUTOPLAY_HERO)
    countDown()
  })
  useEffect(() => {
    if (!isActive) hasAsked.current = false
    else if (uri && isAutoplay && mayPlay && !hasAsked.current) ask()
  }, [uri, isActive, isAutoplay, mayPlay])

  const {autoplayAt, isAwaitingSilence} = trailer
  const start = useEffectEvent(() => tell(mayCountDown ? {type: 'autoplay'} : {type: 'stop'}))
  useEffect(() => {
    if (autoplayAt === null) return
    const timer = setTimeout(() => start(), autoplayAt - steadyNow())
    return () => clearTimeout(timer)
  }, [autoplayAt])

  // An episode that cannot be paused keeps the sound. Its end, much later, must not start a trailer.
  useEffect(() => {
    if (!isAwaitingSilence) return
    const timer = setTimeout(() => {
      warn('Hero -> onPlayPause -> pause: the player plays on')
      tell({type: 'stop'})
    }, SILENCE_WITHIN_MS)
    return () => clearTimeout(timer)
  }, [isAwaitingSilence])

  const pressedAt = useRef(0)
  const playPause = () => {
    const now = steadyNow()
    const hasBegun = trailer.isShown || isAwaitingSilence
    if (!isInFront || (hasBegun && now - pressedAt.current < ONE_PRESS_MS)) return
    pressedAt.current = now
    tell({type: 'press', isQuiet})
    if (!trailer.isShown) void dispatch(makeWayForFilm())
  }

  return {
    uri,
    // Gone in the same moment as its right to play, not one drawing later.
    ...(mayPlay || isAwaitingSilence ? trailer : NO_TRAILER),
    isAutoplay,
    playPause,
    countDown,
    mute: () => tell({type: 'mute'}),
    stop: () => tell({type: 'stop'}),
    scrollAway: () => tell({type: 'scrolledAway'}),
  }
}

export type TrailerControls = ReturnType<typeof useTrailer>

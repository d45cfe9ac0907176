import {describe, expect, test} from 'vitest'
import {EVENT_SOURCE, type EVENT_TYPE} from '#/core/names/player'
import {
  AUDIOPLAYER_RESET,
  AUDIOPLAYER_SET_CURRENT_EPISODE,
  AUDIOPLAYER_SET_LOADING_FLOW,
  type AudioPlayerAction,
  type AudioPlayerState,
  audioReducer,
  initialState,
  playerPlaying,
  setDuration,
  setEventSource,
  setInTransition,
  setPercentageCompleted,
  setPlayerScreenSelectedMode,
} from './audioPlayer'

const reduced = (actions: AudioPlayerAction[], from: Partial<AudioPlayerState> = {}) => actions.reduce(audioReducer, {...initialState, ...from})

test.each([
  [3599, 50, 29],
  [1800, 0, 30],
  [0, 50, null],
  [1800, 120, null],
])('an episode of %i s at %i % has %s minutes left', (duration, percentageCompleted, minutesRemaining) => {
  expect(reduced([setDuration({duration}), setPercentageCompleted({percentageCompleted})]).minutesRemaining).toBe(minutesRemaining)
})

test('a play command while playing and a pause command while paused do not set the source', () => {
  const fromApp = (eventType: keyof typeof EVENT_TYPE) => setEventSource({eventType, eventSource: EVENT_SOURCE.FROM_APP_MANUAL})
  const [play, pause] = [fromApp('EVENT_PLAY'), fromApp('EVENT_PAUSE')]
  expect(reduced([pause, playerPlaying(true), play])).toMatchObject({playSource: EVENT_SOURCE.REMOTE, pauseSource: EVENT_SOURCE.REMOTE})
  expect(reduced([play, playerPlaying(true), pause])).toMatchObject({playSource: EVENT_SOURCE.FROM_APP_MANUAL, pauseSource: EVENT_SOURCE.FROM_APP_MANUAL})
})

test('the player is loading after a transition', () => {
  expect(reduced([setInTransition({inTransition: false})])).toMatchObject({isInTransition: false, isLoadingTrack: true, paused: true})
})

test('the end of a loading session removes all its entries, but no other session', () => {
  const session = (loadingSessionID: string, loading: boolean) => ({type: AUDIOPLAYER_SET_LOADING_FLOW, payload: {loading, loadingSessionID}}) as const
  const state = reduced([session('a', true), session('b', true), session('a', true), session('a', false)])
  expect(state).toMatchObject({loadingSessionsInProgress: ['b'], isLoadingTrack: false})
})

describe('the next episode', () => {
  const episode = {id: '2', listeningHistory: {items: [{percentageCompleted: 40}]}}
  const next = (payload = {}) => ({type: AUDIOPLAYER_SET_CURRENT_EPISODE, payload: {episode, ...payload}}) as const

  test('resets the player, but keeps the speed, and has its own progress', () => {
    const previous = {currentSourceUrl: 'old.mp3', duration: 100, position: 90, trackEnded: true, errorCancelPlayback: true, playbackStarted: true, speed: 1.5}
    expect(reduced([next()], previous)).toMatchObject({
      ...{currentEpisode: episode, percentageCompleted: 40, speed: 1.5, waitingForMetadata: true},
      ...{currentSourceUrl: null, duration: 0, position: 0, trackEnded: false, errorCancelPlayback: false, playbackStarted: false},
    })
  })

  test.each([
    ['keeps Dolby Atmos disabled on autoplay', {fromTransition: true}, true],
    ['enables Dolby Atmos again when the user has selected it', {}, false],
  ])('%s', (_title, payload, atmosDisabledForSession) => {
    expect(reduced([next(payload)], {atmosDisabledForSession: true}).atmosDisabledForSession).toBe(atmosDisabledForSession)
  })

  test('resets the choice between audio and video if it was for one episode only', () => {
    expect(reduced([setPlayerScreenSelectedMode('video'), next()]).playerScreenSelectedMode).toBe('video')
    expect(reduced([setPlayerScreenSelectedMode('video', true), next()]).playerScreenSelectedMode).toBeNull()
  })
})

test('a reset keeps the state of the device', () => {
  const deviceState = {spatialAudioEnabled: true, isRestrictedBattery: true, playerInitialized: true, playerReady: true}
  const previous = {...deviceState, speed: 2}
  expect(reduced([{type: AUDIOPLAYER_RESET, payload: {}}], previous)).toEqual({...initialState, ...deviceState})
  expect(reduced([{type: AUDIOPLAYER_RESET, payload: {uninitializePlayer: true}}], previous).playerInitialized).toBe(false)
})

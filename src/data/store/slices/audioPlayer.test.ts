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
])('a listener of %i s who has heard %i % has %s minutes left', (duration, percentageCompleted, minutesRemaining) => {
  expect(reduced([setDuration({duration}), setPercentageCompleted({percentageCompleted})]).minutesRemaining).toBe(minutesRemaining)
})

test('a play while playing and a pause while paused have no source', () => {
  const fromApp = (eventType: keyof typeof EVENT_TYPE) => setEventSource({eventType, eventSource: EVENT_SOURCE.FROM_APP_MANUAL})
  const [play, pause] = [fromApp('EVENT_PLAY'), fromApp('EVENT_PAUSE')]
  expect(reduced([pause, playerPlaying(true), play])).toMatchObject({playSource: EVENT_SOURCE.REMOTE, pauseSource: EVENT_SOURCE.REMOTE})
  expect(reduced([play, playerPlaying(true), pause])).toMatchObject({playSource: EVENT_SOURCE.FROM_APP_MANUAL, pauseSource: EVENT_SOURCE.FROM_APP_MANUAL})
})

test('leaving a transition leaves the player loading', () => {
  expect(reduced([setInTransition({inTransition: false})])).toMatchObject({isInTransition: false, isLoadingTrack: true, paused: true})
})

test('a loading session that ends goes altogether, the others stay', () => {
  const session = (loadingSessionID: string, loading: boolean) => ({type: AUDIOPLAYER_SET_LOADING_FLOW, payload: {loading, loadingSessionID}}) as const
  const state = reduced([session('a', true), session('b', true), session('a', true), session('a', false)])
  expect(state).toMatchObject({loadingSessionsInProgress: ['b'], isLoadingTrack: false})
})

describe('the next episode', () => {
  const episode = {id: '2', listeningHistory: {items: [{percentageCompleted: 40}]}}
  const next = (payload = {}) => ({type: AUDIOPLAYER_SET_CURRENT_EPISODE, payload: {episode, ...payload}}) as const

  test('starts afresh, at its own progress and the speed of the last one', () => {
    const former = {currentSourceUrl: 'old.mp3', duration: 100, position: 90, trackEnded: true, errorCancelPlayback: true, playbackStarted: true, speed: 1.5}
    expect(reduced([next()], former)).toMatchObject({
      ...{currentEpisode: episode, percentageCompleted: 40, speed: 1.5, waitingForMetadata: true},
      ...{currentSourceUrl: null, duration: 0, position: 0, trackEnded: false, errorCancelPlayback: false, playbackStarted: false},
    })
  })

  test.each([
    ['keeps Dolby Atmos off when it follows by itself', {fromTransition: true}, true],
    ['decides anew when the listener chose it', {}, false],
  ])('%s', (_title, payload, atmosDisabledForSession) => {
    expect(reduced([next(payload)], {atmosDisabledForSession: true}).atmosDisabledForSession).toBe(atmosDisabledForSession)
  })

  test('drops the choice between audio and video once it was meant for one episode', () => {
    expect(reduced([setPlayerScreenSelectedMode('video'), next()]).playerScreenSelectedMode).toBe('video')
    expect(reduced([setPlayerScreenSelectedMode('video', true), next()]).playerScreenSelectedMode).toBeNull()
  })
})

test('a reset keeps what belongs to the device', () => {
  const ofTheDevice = {spatialAudioEnabled: true, isRestrictedBattery: true, playerInitialized: true, playerReady: true}
  const former = {...ofTheDevice, speed: 2}
  expect(reduced([{type: AUDIOPLAYER_RESET, payload: {}}], former)).toEqual({...initialState, ...ofTheDevice})
  expect(reduced([{type: AUDIOPLAYER_RESET, payload: {uninitializePlayer: true}}], former).playerInitialized).toBe(false)
})

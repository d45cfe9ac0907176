import {trace} from '#/core/logger/logger'
import {onSignOut} from '#/data/session/signOutHooks'
import type {AppThunk} from '#/data/store/rootReducer'
import {AUDIOPLAYER_CANCEL_PLAYBACK, AUDIOPLAYER_SET_LOADING_FLOW} from '#/data/store/slices/audioPlayer'
import {latestOnly} from '#/platform/async/staleResponses'

// Each load of an episode is a session: find the episode, load it into the player, build the queue. A newer session makes older ones stale, and
// stale sessions must not change anything.

const sessions = latestOnly()
let newestSessionID: string | null = null
let lastStart = 0

/** Returns the ID of a new session and makes all older ones stale. */
export function startLoadingSession(episodeID: string | null | undefined): string {
  // Two presses within the same millisecond still get different IDs.
  lastStart = Math.max(Date.now(), lastStart + 1)
  newestSessionID = `${episodeID}-${lastStart}`
  sessions.begin()
  return newestSessionID
}

export const isNewestLoadingSession = (loadingSessionID: string): boolean => loadingSessionID === newestSessionID

/** Returns a check for use after an `await`: true once another session has started or the player has been reset. */
export function watchLoadingSessions(): () => boolean {
  const isNewest = sessions.watch()
  return () => !isNewest()
}

export const makeLoadingSessionsStale = () => {
  newestSessionID = null
  sessions.end()
}

// ---- A press on an episode comes before its session: the episode may have to be fetched first

const openings = latestOnly()

/** Returns a check for use after an `await`: true while this is the user's latest press. Episodes that follow automatically don't count. */
export const startOpening = (): (() => boolean) => openings.begin()

/** Returns a check for use after an `await`: true once the user has opened another episode. */
export function watchOpenings(): () => boolean {
  const isNewest = openings.watch()
  return () => !isNewest()
}

export const endOpenings = openings.end

// ---- Pausing while an episode loads: it then loads without autoplay

let commands = 0
let pausedAt = 0

export const notePause = () => {
  pausedAt = ++commands
}
export const notePlay = () => {
  pausedAt = 0
}

/** Returns a check for use after an `await`: true if the user has pressed pause, and not play, since this call. */
export function watchPause(): () => boolean {
  const startedAt = ++commands
  return () => pausedAt > startedAt
}

onSignOut({name: 'openings', end: endOpenings})

export const setLoadingFlow =
  ({loading, loadingSessionID}: {loading: boolean; loadingSessionID: string}): AppThunk =>
  dispatch => {
    trace(`setLoadingFlow ${loading} - ${loadingSessionID}`)
    dispatch({type: AUDIOPLAYER_SET_LOADING_FLOW, payload: {loading, loadingSessionID}})
  }

/** Keeps the track of the previous session from starting to play. */
export const cancelPlayback = () => ({type: AUDIOPLAYER_CANCEL_PLAYBACK}) as const

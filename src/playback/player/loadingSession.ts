import {trace} from '#/core/logger/logger'
import {onSignOut} from '#/data/session/signOutHooks'
import type {AsyncAction} from '#/data/store/rootReducer'
import {AUDIOPLAYER_CANCEL_PLAYBACK, AUDIOPLAYER_SET_LOADING_FLOW} from '#/data/store/slices/audioPlayer'
import {latestOnly} from '#/platform/async/staleResponses'

// Each load of an episode is a session: it finds its episode, hands it to the player and builds the queue. A newer one makes it stale, and a
// stale one changes nothing any more.

const sessions = latestOnly()
let newestSessionID: string | null = null
let lastStart = 0

/** Names a session and makes all older ones stale. */
export function beginLoadingSession(episodeID: string | null | undefined): string {
  // Two presses in the same millisecond are two sessions.
  lastStart = Math.max(Date.now(), lastStart + 1)
  newestSessionID = `${episodeID}-${lastStart}`
  sessions.begin()
  return newestSessionID
}

export const isNewestLoadingSession = (loadingSessionID: string): boolean => loadingSessionID === newestSessionID

/** Tells later whether a session has begun, or the player been emptied, since now. */
export function watchLoadingSessions(): () => boolean {
  const isNewest = sessions.watch()
  return () => !isNewest()
}

export const makeLoadingSessionsStale = () => {
  newestSessionID = null
  sessions.end()
}

// ---- Before a session there is a press, whose episode may have to be fetched first

const openings = latestOnly()

/** Tells later whether this is still what the listener pressed last. What plays on by itself meanwhile does not outdate a press. */
export const beginOpening = (): (() => boolean) => openings.begin()

/** Tells later whether anybody has asked for an episode since now. */
export function watchOpenings(): () => boolean {
  const isNewest = openings.watch()
  return () => !isNewest()
}

export const endOpenings = openings.end

// ---- A pause that is pressed while an episode is on its way holds: it is then ready, and silent

let commands = 0
let pausedAt = 0

export const notePause = () => {
  pausedAt = ++commands
}
export const notePlay = () => {
  pausedAt = 0
}

/** Returns a check for later: true when pause has been pressed since, and play has not. */
export function watchPause(): () => boolean {
  const begun = ++commands
  return () => pausedAt > begun
}

onSignOut({name: 'openings', end: endOpenings})

export const setLoadingFlow =
  ({loading, loadingSessionID}: {loading: boolean; loadingSessionID: string}): AsyncAction<void> =>
  dispatch => {
    trace(`setLoadingFlow ${loading} - ${loadingSessionID}`)
    dispatch({type: AUDIOPLAYER_SET_LOADING_FLOW, payload: {loading, loadingSessionID}})
  }

/** What the former session has loaded must not begin to play. */
export const cancelPlayback = () => ({type: AUDIOPLAYER_CANCEL_PLAYBACK}) as const

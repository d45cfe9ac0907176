import {trace} from '#/core/logger/logger'
import {newestOnly} from '#/core/order/lateAnswers'
import {whenListenerLeaves} from '#/data/session/leaving'
import type {AsyncAction} from '#/data/store/rootReducer'
import {
  AUDIOPLAYER_CANCEL_LOADING_PLAYLIST,
  AUDIOPLAYER_CANCEL_LOADING_TRACK,
  AUDIOPLAYER_CANCEL_PLAYBACK,
  AUDIOPLAYER_PLAYLIST_LOADING_CANCELLED,
  AUDIOPLAYER_SET_CURRENT_LOADING_PLAYLIST_ID,
  AUDIOPLAYER_SET_CURRENT_LOADING_TRACK_ID,
  AUDIOPLAYER_SET_LOADING_FLOW,
  AUDIOPLAYER_TRACK_LOADING_CANCELLED,
} from '#/data/store/slices/audioPlayer'

// Each load of an episode is a session. It first finds its episode (the track phase), then hands it to the player and
// builds the queue (the playlist phase). A newer one makes it stale, and a stale one changes nothing any more.

const sessions = newestOnly()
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

const openings = newestOnly()

/** Tells later whether this is still what the listener pressed last. What plays on by itself meanwhile does not outdate a press. */
export const beginOpening = (): (() => boolean) => openings.begin()

/** Tells later whether anybody has asked for an episode since now. */
export function watchOpenings(): () => boolean {
  const isNewest = openings.watch()
  return () => !isNewest()
}

whenListenerLeaves({name: 'openings', end: openings.end})

export const setLoadingFlow =
  ({loading, loadingSessionID}: {loading: boolean; loadingSessionID: string}): AsyncAction<void> =>
  dispatch => {
    trace(`setLoadingFlow ${loading} - ${loadingSessionID}`)
    dispatch({type: AUDIOPLAYER_SET_LOADING_FLOW, payload: {loading, loadingSessionID}})
  }

export const setCurrentLoadingTrackID =
  (loadingID: string | null): AsyncAction<void> =>
  dispatch => {
    trace(loadingID === null ? '###Track Loading Complete' : `###Track Loading Begin: ${loadingID}`)
    dispatch({type: AUDIOPLAYER_SET_CURRENT_LOADING_TRACK_ID, payload: {loadingID}})
  }

export const setCurrentLoadingPlaylistID =
  (loadingID: string | null): AsyncAction<void> =>
  dispatch => {
    trace(loadingID === null ? '@@@Playlist Loading Complete' : `@@@Playlist Loading Begin: ${loadingID}`)
    dispatch({type: AUDIOPLAYER_SET_CURRENT_LOADING_PLAYLIST_ID, payload: {loadingID}})
  }

export const cancelPlayback = () => ({type: AUDIOPLAYER_CANCEL_PLAYBACK}) as const

export const cancelLoadingTrack =
  (loadingID: string): AsyncAction<void> =>
  dispatch => {
    trace(`Cancel loading Track ${loadingID}.`)
    dispatch({type: AUDIOPLAYER_CANCEL_LOADING_TRACK, payload: {loadingID}})
  }

export const cancelLoadingPlaylist =
  (loadingID: string): AsyncAction<void> =>
  dispatch => {
    trace(`Cancel loading playlist ${loadingID}.`)
    dispatch({type: AUDIOPLAYER_CANCEL_LOADING_PLAYLIST, payload: {loadingID}})
  }

/** A cancelled session has noticed. */
export const trackLoadingCancelled =
  (loadingID: string): AsyncAction<void> =>
  (dispatch, getState) => {
    if (getState().audioPlayer.loadingTrackID === loadingID) dispatch(setCurrentLoadingTrackID(null))
    dispatch({type: AUDIOPLAYER_TRACK_LOADING_CANCELLED, payload: {loadingID}})
  }

export const playlistLoadingCancelled =
  (loadingID: string): AsyncAction<void> =>
  (dispatch, getState) => {
    if (getState().audioPlayer.loadingPlaylistID === loadingID) dispatch(setCurrentLoadingPlaylistID(null))
    dispatch({type: AUDIOPLAYER_PLAYLIST_LOADING_CANCELLED, payload: {loadingID}})
  }

export const cancelCurrentLoadingSession = (): AsyncAction<void> => (dispatch, getState) => {
  const {loadingTrackID, loadingPlaylistID} = getState().audioPlayer
  dispatch(cancelPlayback())
  if (loadingTrackID) dispatch(cancelLoadingTrack(loadingTrackID))
  if (loadingPlaylistID) dispatch(cancelLoadingPlaylist(loadingPlaylistID))
}

import {moduleState, onSignOut} from '#/data/session/signOutHooks'
import type {AppThunk} from '#/data/store/rootReducer'
import {restoreSoftDelete, softDeleteEpisode} from '#/data/store/slices/downloads'
import {timer} from '#/platform/timer/timer'
import {deleteEpisode} from './commands'
import {SOFT_DELETE_TIMEOUT} from './fileStore'

// A download that is swiped away is hidden at once and deleted after a timeout, so that the user can undo it. The timers are module state: they
// continue when the user leaves the screen.

const timers = moduleState('user', () => new Map<string, number>())

function clearTimer(episodeId: string) {
  timer.clearTimeout(timers.value.get(episodeId))
  timers.value.delete(episodeId)
}

const deleteNow =
  (episodeId: string): AppThunk<Promise<void>> =>
  async dispatch => {
    clearTimer(episodeId)
    await dispatch(deleteEpisode({episodeId}))
  }

export const removeDownload =
  (episodeId: string): AppThunk =>
  dispatch => {
    clearTimer(episodeId)
    dispatch(softDeleteEpisode(episodeId))
    timers.value.set(
      episodeId,
      timer.setTimeout(() => void dispatch(deleteNow(episodeId)), SOFT_DELETE_TIMEOUT),
    )
  }

/** Undoes the removal. A no-op once the deletion has started. */
export const bringBackDownload =
  (episodeId: string): AppThunk =>
  dispatch => {
    if (!timers.value.has(episodeId)) return
    clearTimer(episodeId)
    dispatch(restoreSoftDelete(episodeId))
  }

// Deletes at once on sign-out: the timer would otherwise delete the next user's copy of the episode.
onSignOut({name: 'removed downloads', end: dispatch => Promise.all([...timers.value.keys()].map(id => dispatch(deleteNow(id))))})

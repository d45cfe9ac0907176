import {moduleState, onSignOut} from '#/data/session/signOutHooks'
import type {AsyncAction} from '#/data/store/rootReducer'
import {restoreSoftDelete, softDeleteEpisode} from '#/data/store/slices/downloads'
import {timer} from '#/platform/timer/timer'
import {deleteEpisode} from './commands'
import {SOFT_DELETE_TIMEOUT} from './fileStore'

// A download that was swiped away is hidden at once and deleted a little later. What waits here is nobody's screen: it goes on when the
// listener turns to something else.

const waiting = moduleState('user', () => new Map<string, number>())

function stopWaiting(episodeId: string) {
  timer.clearTimeout(waiting.value.get(episodeId))
  waiting.value.delete(episodeId)
}

const deleteNow =
  (episodeId: string): AsyncAction =>
  async dispatch => {
    stopWaiting(episodeId)
    await dispatch(deleteEpisode({episodeId}))
  }

export const removeDownload =
  (episodeId: string): AsyncAction<void> =>
  dispatch => {
    stopWaiting(episodeId)
    dispatch(softDeleteEpisode(episodeId))
    waiting.value.set(
      episodeId,
      timer.setTimeout(() => void dispatch(deleteNow(episodeId)), SOFT_DELETE_TIMEOUT),
    )
  }

/** Comes too late once the deletion has begun. */
export const bringBackDownload =
  (episodeId: string): AsyncAction<void> =>
  dispatch => {
    if (!waiting.value.has(episodeId)) return
    stopWaiting(episodeId)
    dispatch(restoreSoftDelete(episodeId))
  }

// The next listener may have the same episode, which this timer would take from them.
onSignOut({name: 'removed downloads', end: dispatch => Promise.all([...waiting.value.keys()].map(id => dispatch(deleteNow(id))))})

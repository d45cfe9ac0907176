import {PENTHERA_BACKPLANE_URL, PENTHERA_PRIVATE_KEY, PENTHERA_PUBLIC_KEY} from '#/core/env'
import {errorText, trace, warn} from '#/core/logger/logger'
import {onSignOut} from '#/data/session/signOutHooks'
import {downloadEngine} from '#/platform/downloadEngine/downloadEngine'
import * as engine from './engine'
import {deleteEpisode, deleteUnfinished} from './fileStore'

// The engine resumes downloads from the last app session on its own, before any screen is mounted. These subscriptions are registered at module
// load, so that no event is missed.

export function startEngine() {
  trace('Starting Penthera Engine', PENTHERA_BACKPLANE_URL)
  downloadEngine
    .startEngine(PENTHERA_PUBLIC_KEY, PENTHERA_PRIVATE_KEY, PENTHERA_BACKPLANE_URL)
    .catch(failure => warn('startEngine', {error: errorText(failure)}))
}

// Deletes what is left of a cancelled or failed download. Otherwise another user's copy of the episode would appear in this user's list.
engine.subscribeToAllDownloadEvents({
  id: 'engineStart',
  callback({eventType, assetID}) {
    const hasStopped = eventType === engine.DOWNLOAD_CANCELLED || eventType === engine.DOWNLOAD_ERROR
    if (hasStopped && assetID) void deleteEpisode({episodeId: engine.getEpisodeId(assetID), isUnfinished: true})
  },
})

// Registered here because the session may have expired while the app was closed, and another user may sign in before Home is ever mounted.
onSignOut({
  name: 'running downloads',
  async end() {
    await engine.cancelAllPendingDownloads()
    await deleteUnfinished()
  },
})

import {PENTHERA_BACKPLANE_URL, PENTHERA_PRIVATE_KEY, PENTHERA_PUBLIC_KEY} from '#/core/env'
import {errorText, trace, warn} from '#/core/logger/logger'
import {onSignOut} from '#/data/session/signOutHooks'
import {downloadEngine} from '#/platform/downloadEngine/downloadEngine'
import * as engine from './engine'
import {deleteEpisode, deleteUnfinished} from './fileStore'

// The engine goes on with what was waiting when the application ended, whichever screen opens now. What has to happen to downloads without
// any screen is declared here, so that it is known before the first of them runs.

export function startEngine() {
  trace('Starting Penthera Engine', PENTHERA_BACKPLANE_URL)
  downloadEngine
    .startEngine(PENTHERA_PUBLIC_KEY, PENTHERA_PRIVATE_KEY, PENTHERA_BACKPLANE_URL)
    .catch(failure => warn('startEngine', {error: errorText(failure)}))
}

// Without this, another listener's copy of the episode would appear in the list of the user who has just cancelled theirs.
engine.subscribeToAllDownloadEvents({
  id: 'engineStart',
  callback({eventType, assetID}) {
    const isGivenUp = eventType === engine.DOWNLOAD_CANCELLED || eventType === engine.DOWNLOAD_ERROR
    if (isGivenUp && assetID) void deleteEpisode({episodeId: engine.getEpisodeId(assetID), isUnfinished: true})
  },
})

// The session may have ended while the application was closed: then nobody has opened Home when the next user signs in.
onSignOut({
  name: 'running downloads',
  async end() {
    await engine.cancelAllPendingDownloads()
    await deleteUnfinished()
  },
})

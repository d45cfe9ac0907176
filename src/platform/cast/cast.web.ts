import {useSyncExternalStore} from 'react'
import type {Cast, SessionManager} from './contract'
import {currentSession, ended, onSession, startFailed, starting} from './session'

/** Lazy-loaded when the user first presses the button. */
const receivers = () => import('./receiver')
export const chooseReceiver = () =>
  receivers().then(
    ({choose}) => choose(),
    () => startFailed.notify(), // the file could not be fetched
  )

let hasResumed = false

/** The first subscriber reconnects to a receiver that has kept playing while the application was closed. */
function subscribe(cb: () => void) {
  if (!hasResumed && sessionStorage.getItem('device-cast')) {
    receivers().then(
      ({resume}) => resume(),
      () => {
        hasResumed = false // the next subscriber tries again
      },
    )
  }
  hasResumed = true
  return onSession(cb)
}

const useClient = () => useSyncExternalStore(subscribe, () => currentSession()?.client ?? null)

export const useIsConnected = () => useClient() !== null

const manager: SessionManager = {
  onStarting: starting.add,
  onStartFailed: startFailed.add,
  onEnded: ended.add,
  startSession: async deviceId => (await receivers()).connect(deviceId),
}

export const cast: Cast = {
  sessionManager: () => manager,
  async stop() {
    if (currentSession()) (await receivers()).stop()
  },
  useClient,
  updateNowPlaying(position, rate) {
    if (currentSession()) void receivers().then(({showOnLockScreen}) => showOnLockScreen(position, rate))
  },
}

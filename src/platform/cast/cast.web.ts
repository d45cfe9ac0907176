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

let hasReconnected = false

/** The first subscriber reconnects to a receiver that has kept playing while the application was closed. */
function subscribe(cb: () => void) {
  if (!hasReconnected && sessionStorage.getItem('device-cast')) {
    receivers().then(
      ({resume}) => resume(),
      () => {
        hasReconnected = false // the next subscriber tries again
      },
    )
  }
  hasReconnected = true
  return onSession(cb)
}
const useSession = <Field extends keyof ReturnType<typeof currentSession>>(field: Field) => useSyncExternalStore(subscribe, () => currentSession()[field])

export const useIsConnected = () => useSession('device') !== null

const manager: SessionManager = {
  onStarting: starting.add,
  onStartFailed: startFailed.add,
  onEnded: ended.add,
  startSession: async deviceId => (await receivers()).connect(deviceId),
}

export const cast: Cast = {
  sessionManager: () => manager,
  async stop() {
    if (currentSession().device) (await receivers()).stop()
  },
  useClient: () => useSession('client'),
  useMediaStatus: () => useSession('status'),
  useStreamPosition: () => useSession('position'),
  updateNowPlaying(position, rate) {
    if (currentSession().device) void receivers().then(({showOnLockScreen}) => showOnLockScreen(position, rate))
  },
}

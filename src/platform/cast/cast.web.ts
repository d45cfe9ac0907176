import {useSyncExternalStore} from 'react'
import type {Cast, SessionManager} from './contract'
import {currentSession, ended, onSession, startFailed, starting} from './session'

/** The simulated receivers load with the first press on the button. */
const receivers = () => import('./receiver')
export const chooseReceiver = async () => (await receivers()).choose()

let isLookedFor = false

/** A receiver plays on while the application is away, and is met again. */
function watchSession(cb: () => void) {
  if (!isLookedFor && sessionStorage.getItem('device-cast')) void receivers().then(({resume}) => resume())
  isLookedFor = true
  return onSession(cb)
}
const useSession = <Field extends keyof ReturnType<typeof currentSession>>(field: Field) => useSyncExternalStore(watchSession, () => currentSession()[field])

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

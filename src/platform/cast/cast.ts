import {useEffect, useMemo} from 'react'
import * as sdk from 'react-native-google-cast'
import {steadyNow} from '../clock/clock'
import {timer} from '../timer/timer'
import type {Cast, CastClient, CastSession, MediaStatus, SessionManager} from './contract'

const NO_MEDIA = 'No media session is available'

// Android reports errors by code, iOS by message. Callers compare the messages.
const MESSAGES: Record<string, string> = {NETWORK_ERROR: 'Network connection error', TIMEOUT: 'Network connection timed out'}

/** The SDK reports no player state while the receiver is loading. */
const toStatus = (status: sdk.MediaStatus | null) =>
  status && ({...status, playerState: status.playerState ?? 'loading', reportedAt: steadyNow()} as unknown as MediaStatus)

const off = (subscription: {remove(): void}) => () => subscription.remove()

const ATTEMPTS = 3
const ANSWER_TIMEOUT_MS = 5000
const RETRY_MS = 1000

const wrap = (client: sdk.RemoteMediaClient): CastClient => ({
  watch({onStatus, onPosition}) {
    const offs = [
      off(client.onMediaStatusUpdated(status => onStatus(toStatus(status)))),
      off(client.onMediaProgressUpdated(position => position != null && onPosition(position))),
    ]
    return () => {
      for (const remove of offs) remove()
    }
  },
  async getMediaStatus() {
    for (let left = ATTEMPTS; left > 0; left--) {
      // Until the receiver has answered, the SDK returns null, or an old position.
      const answer = client.requestStatus().then(
        () => true,
        () => false,
      )
      const hasAnswered = await Promise.race([answer, timer.wait(ANSWER_TIMEOUT_MS)])
      const status = await client.getMediaStatus()
      if (hasAnswered || status) return toStatus(status)
      await timer.wait(RETRY_MS)
    }
    return null
  },
  loadMedia: request => client.loadMedia(request as sdk.MediaLoadRequest),
  play: () => client.play(),
  pause: () => client.pause(),
  setPlaybackRate: rate => client.setPlaybackRate(rate),
  async seek(o) {
    try {
      await client.seek(o)
    } catch (error) {
      const status = await client.getMediaStatus().catch(() => null)
      throw status ? error : Object.assign(new Error(NO_MEDIA), {code: NO_MEDIA})
    }
  },
})

const sessions = () => sdk.CastContext.sessionManager

// Cached for reconnecting: a session that has ended no longer knows its device.
let lastDevice = {deviceId: ''}
const cacheDevice = (device: {deviceId: string} | null) => {
  if (device) lastDevice = device
}
const endedSession: CastSession = {getCastDevice: async () => lastDevice}

const manager: SessionManager = {
  onStarting: cb => off(sessions().onSessionStarting(() => cb())),
  onStartFailed: cb => off(sessions().onSessionStartFailed(() => cb())),
  onEnded: cb => off(sessions().onSessionEnded((_, error) => cb(endedSession, error ? (MESSAGES[error] ?? error) : undefined))),
  async startSession(deviceId) {
    // The SDK's own promise resolves before the device is connected, so wait for the events.
    const offs: (() => void)[] = []
    const outcome = new Promise<void>((resolve, reject) => {
      offs.push(off(sessions().onSessionStarted(() => resolve())))
      offs.push(off(sessions().onSessionResumed(() => resolve())))
      offs.push(off(sessions().onSessionStartFailed((_, error) => reject(new Error(error)))))
    })
    outcome.catch(() => undefined) // avoids an unhandled rejection before the `await` below
    try {
      const isConnecting = await sessions().startSession(deviceId)
      if (!isConnecting) throw new Error('The cast device is not in reach')
      await outcome
    } finally {
      for (const remove of offs) remove()
    }
  },
}

export const cast: Cast = {
  sessionManager: () => manager,
  stop: () => sessions().endCurrentSession(true),
  useClient() {
    const session = sdk.useCastSession()
    useEffect(() => {
      session?.getCastDevice().then(cacheDevice, () => undefined) // the session has already ended
    }, [session])
    return useMemo(() => session && wrap(session.client), [session])
  },
  updateNowPlaying: () => undefined, // the phone's player controls the lock screen
}

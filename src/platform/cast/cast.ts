import {useEffect, useMemo} from 'react'
import * as kit from 'react-native-google-cast'
import type {Cast, CastClient, CastSession, MediaStatus, SessionManager} from './contract'

const NO_MEDIA = 'No media session is available'

// Android names a failure by its code, where iOS gives the sentence that callers know.
const SENTENCES: Record<string, string> = {NETWORK_ERROR: 'Network connection error', TIMEOUT: 'Network connection timed out'}

/** The kit tells no state while the receiver loads. */
const read = (status: kit.MediaStatus | null) => status && ({...status, playerState: status.playerState ?? 'loading'} as unknown as MediaStatus)

const wrap = (client: kit.RemoteMediaClient): CastClient => ({
  getMediaStatus: async () => read(await client.getMediaStatus()),
  loadMedia: request => client.loadMedia(request as kit.MediaLoadRequest),
  play: () => client.play(),
  pause: () => client.pause(),
  setPlaybackRate: rate => client.setPlaybackRate(rate),
  async seek(o) {
    try {
      await client.seek(o)
    } catch (failure) {
      const status = await client.getMediaStatus().catch(() => null)
      throw status ? failure : Object.assign(new Error(NO_MEDIA), {code: NO_MEDIA})
    }
  },
})

const off = (subscription: {remove(): void}) => () => subscription.remove()

const sessions = () => kit.CastContext.sessionManager

// Needed to reconnect: a session that has ended no longer knows its device.
let lastDevice = {deviceId: ''}
const keepDevice = (device: {deviceId: string} | null) => {
  if (device) lastDevice = device
}
const endedSession: CastSession = {getCastDevice: async () => lastDevice}

const manager: SessionManager = {
  onStarting: cb => off(sessions().onSessionStarting(() => cb())),
  onStartFailed: cb => off(sessions().onSessionStartFailed(() => cb())),
  onEnded: cb => off(sessions().onSessionEnded((_, error) => cb(endedSession, error ? (SENTENCES[error] ?? error) : undefined))),
  async startSession(deviceId) {
    // The kit's own answer only says that it tries.
    const offs: (() => void)[] = []
    const outcome = new Promise<void>((resolve, reject) => {
      offs.push(off(sessions().onSessionStarted(() => resolve())))
      offs.push(off(sessions().onSessionResumed(() => resolve())))
      offs.push(off(sessions().onSessionStartFailed((_, error) => reject(new Error(error)))))
    })
    outcome.catch(() => undefined) // it may fail before anybody waits for it
    try {
      const isTried = await sessions().startSession(deviceId)
      if (!isTried) throw new Error('The cast device is not in reach')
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
    const session = kit.useCastSession()
    useEffect(() => {
      session?.getCastDevice().then(keepDevice, () => undefined) // the session has ended before it could answer
    }, [session])
    return useMemo(() => session && wrap(session.client), [session])
  },
  useMediaStatus() {
    const status = kit.useMediaStatus()
    return useMemo(() => read(status), [status])
  },
  useStreamPosition: () => kit.useStreamPosition(),
  updateNowPlaying: () => undefined, // the phone's own player keeps the lock screen
}

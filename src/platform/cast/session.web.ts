import {createListeners} from '../listeners'
import type {CastClient, CastSession, MediaStatus} from './contract'

/** The current cast session, as the application sees it. */
type Session = {device: {deviceId: string} | null; client: CastClient | null; status: MediaStatus | null; position: number | null}

export const noSession: Session = {device: null, client: null, status: null, position: null}
let session = noSession

const watchers = createListeners()
export const onSession = watchers.add
export const currentSession = () => session
export function showSession(change: Partial<Session>) {
  session = {...session, ...change}
  watchers.notify()
}

export const starting = createListeners()
export const startFailed = createListeners()
export const ended = createListeners<[session: CastSession, error?: string]>()

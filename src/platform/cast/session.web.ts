import {createListeners} from '../listeners'
import type {CastClient, CastSession} from './contract'

/** The current cast session, as the application sees it. */
type Session = {deviceId: string; client: CastClient}

let session: Session | null = null

const watchers = createListeners()
export const onSession = watchers.add
export const currentSession = () => session
export function showSession(now: Session | null) {
  session = now
  watchers.notify()
}

export const starting = createListeners()
export const startFailed = createListeners()
export const ended = createListeners<[session: CastSession, error?: string]>()

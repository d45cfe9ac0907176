import type {Off} from '../contract'
import {createListeners} from '../listeners'
import type {EngineEvent} from './contract'

const events = createListeners<[name: string, payload: EngineEvent]>()

/** Asynchronous: never calls back during the call that caused the event. */
export const emit = (event: string, payload: EngineEvent) => queueMicrotask(() => events.notify(event, payload))

export const on = (event: string, cb: (payload: EngineEvent) => void): Off => events.add((name, payload) => name === event && cb(payload))

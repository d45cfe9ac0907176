import {createListeners} from '../listeners'

type AuthEvent = {payload: {event: string}}

const listeners = createListeners<[event: AuthEvent]>()
export const onAuthEvent = listeners.add
export const tell = (event: string) => listeners.tell({payload: {event}})

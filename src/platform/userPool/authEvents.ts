import {createListeners} from '../listeners'

type AuthEvent = {payload: {event: string}}

const listeners = createListeners<[event: AuthEvent]>()
export const onAuthEvent = listeners.add
export const emitAuthEvent = (event: string) => listeners.notify({payload: {event}})

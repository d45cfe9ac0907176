import {toHex} from './hex'

// `randomUUID` is missing on plain http addresses.
export const randomId = () => toHex(crypto.getRandomValues(new Uint8Array(16)))

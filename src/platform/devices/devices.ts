import type {Devices} from './contract'

/** A phone has real devices. */
export const devices: Devices | null = null

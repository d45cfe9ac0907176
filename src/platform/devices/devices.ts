import type {Devices} from './contract'

/** A phone has real devices. */
export const devices: Omit<Devices, 'cast'> | null = null

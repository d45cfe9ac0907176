import type {Devices} from './contract'

/** Only browsers have simulated devices. */
export const devices: Omit<Devices, 'cast'> | null = null

import type {AirplayState, Device} from '../devices/contract'
import {createDevice} from '../devices/device'

export const PHONE = 'iPhone'
export const SPEAKER = 'Speaker'

export const airplayDevice: Device<AirplayState> = createDevice('airplay', {
  initial: () => ({route: PHONE}),
  only: 'ios',
  controls: () => [
    {word: 'connect', press: () => airplayDevice.set({route: SPEAKER})},
    {word: 'disconnect', press: () => airplayDevice.set({route: PHONE})},
  ],
})

import type {Airplay} from './contract'

export const airplay: Airplay = {useConnected: () => false, showRoutePicker: () => undefined}

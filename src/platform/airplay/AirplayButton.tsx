import type {AirplayButtonProps} from './contract'

export const AirplayButton = (_: AirplayButtonProps) => null

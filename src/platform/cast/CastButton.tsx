import type {CastButtonProps} from './contract'

export const CastButton = (_: CastButtonProps) => null

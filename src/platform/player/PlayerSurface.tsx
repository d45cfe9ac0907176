import {View} from 'react-native'
import type {PlayerSurfaceProps} from './contract'

export function PlayerSurface({style, children}: PlayerSurfaceProps) {
  return <View style={style}>{children}</View>
}

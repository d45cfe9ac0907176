import type {StyleProp, ViewStyle} from 'react-native'
import {Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

type CheckmarkProps = {stroke?: string; width?: number; height?: number; style?: StyleProp<ViewStyle>}

export const Checkmark = ({stroke, width = 16, height = 16, style}: CheckmarkProps) => (
  <LineDrawing viewBox="0 0 16 16" width={width} height={height} stroke={stroke || '#fff'} style={style}>
    <Path d="m2.5 8.3 3.7 3.7 7.3-8" />
  </LineDrawing>
)

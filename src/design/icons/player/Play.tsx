import {colors} from '#/design/tokens/colors'
import {Circle, Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

type PlayProps = {fillColor?: string; color?: string; width?: number; height?: number}

export const Play = ({fillColor = colors.PlayerControls, color = colors.PrimaryBackground, width, height}: PlayProps) => (
  <LineDrawing viewBox="0 0 64 64" width={width} height={height} strokeWidth={2}>
    <Circle cx={32} cy={32} r={32} fill={fillColor} />
    <Path d="M24.5 19v26L47 32z" fill={color} stroke={color} />
  </LineDrawing>
)

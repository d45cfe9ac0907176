import {Circle, Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const PlayIcon = ({width = 24, height = 24}: {width?: number; height?: number}) => (
  <LineDrawing width={width} height={height} stroke="#fff">
    <Circle cx={12} cy={12} r={9.25} />
    <Path d="M10 8.5v7l5.9-3.5z" fill="#fff" />
  </LineDrawing>
)

import {Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const Subtitle = ({width = 25, height = 20}: {width?: number; height?: number}) => (
  <LineDrawing viewBox="0 0 40 40" width={width} height={height} stroke="#fff" strokeWidth={2.5} opacity={0.85}>
    <Path d="M7 4.5h26a4 4 0 0 1 4 4v18a4 4 0 0 1-4 4H21l-8 6.5v-6.5H7a4 4 0 0 1-4-4v-18a4 4 0 0 1 4-4zM11 14h9M26 14h3M11 21h3M20 21h9" />
  </LineDrawing>
)

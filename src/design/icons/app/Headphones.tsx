import {Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const Headphones = ({width = 24, height = 24}: {width?: number; height?: number}) => (
  <LineDrawing width={width} height={height} stroke="#fff">
    <Path d="M3.75 17v-4.75a8.25 8.25 0 0 1 16.5 0V17M3.75 15.5a1.5 1.5 0 0 1 1.5-1.5h1A1.5 1.5 0 0 1 7.75 15.5v3.75a1.5 1.5 0 0 1-1.5 1.5h-1a1.5 1.5 0 0 1-1.5-1.5zM16.25 15.5a1.5 1.5 0 0 1 1.5-1.5h1a1.5 1.5 0 0 1 1.5 1.5v3.75a1.5 1.5 0 0 1-1.5 1.5h-1a1.5 1.5 0 0 1-1.5-1.5z" />
  </LineDrawing>
)

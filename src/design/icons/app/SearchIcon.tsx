import {Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const SearchIcon = ({width = 24, height = 24}: {width?: number; height?: number}) => (
  <LineDrawing width={width} height={height} stroke="#fff">
    <Path d="M17.5 10.5a7 7 0 1 1-14 0 7 7 0 0 1 14 0zM15.5 15.5l5 5" />
  </LineDrawing>
)

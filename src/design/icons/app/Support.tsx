import {Circle, Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const Support = () => (
  <LineDrawing stroke="#fff">
    <Path d="M5.5 3.5h13A2.5 2.5 0 0 1 21 6v8.5a2.5 2.5 0 0 1-2.5 2.5h-6.25L7.5 20.75V17h-2A2.5 2.5 0 0 1 3 14.5V6a2.5 2.5 0 0 1 2.5-2.5zM12 9.75v3.75" />
    <Circle cx={12} cy={6.9} r={1} fill="#fff" stroke="none" />
  </LineDrawing>
)

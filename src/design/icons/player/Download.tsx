import {Circle, Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const Download = () => (
  <LineDrawing strokeWidth={1}>
    <Circle cx={12} cy={12} r={11.5} stroke="#fff" />
    <Path d="M12 6.5v10.25M7.75 12.5 12 16.75l4.25-4.25" stroke="#E7F0F0" />
  </LineDrawing>
)

import {colors} from '#/design/tokens/colors'
import {Circle, Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const PauseNoFill = ({color = colors.White}: {color?: string}) => (
  <LineDrawing stroke={color}>
    <Circle cx={12} cy={12} r={11.25} />
    <Path d="M9.5 7.5v9M14.5 7.5v9" />
  </LineDrawing>
)

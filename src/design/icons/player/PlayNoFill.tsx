import {colors} from '#/design/tokens/colors'
import {Circle, Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const PlayNoFill = ({color = colors.White}: {color?: string}) => (
  <LineDrawing stroke={color}>
    <Circle cx={12} cy={12} r={11.25} />
    <Path d="M9.5 7.5v9L17 12z" />
  </LineDrawing>
)

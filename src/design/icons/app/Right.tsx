import {colors} from '#/design/tokens/colors'
import {Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const Right = ({color = colors.White}: {color?: string}) => (
  <LineDrawing stroke={color}>
    <Path d="M8.5 4.5 16 12l-7.5 7.5" />
  </LineDrawing>
)

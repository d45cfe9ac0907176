import {colors} from '#/design/tokens/colors'
import {Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const Down = ({color = colors.White}: {color?: string}) => (
  <LineDrawing stroke={color}>
    <Path d="M4.5 8.5 12 16l7.5-7.5" />
  </LineDrawing>
)

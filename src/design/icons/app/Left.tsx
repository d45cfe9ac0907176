import {colors} from '#/design/tokens/colors'
import {Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const Left = ({color = colors.White}: {color?: string}) => (
  <LineDrawing stroke={color}>
    <Path d="M15.5 4.5 8 12l7.5 7.5" />
  </LineDrawing>
)

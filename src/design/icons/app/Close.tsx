import {colors} from '#/design/tokens/colors'
import {Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const Close = ({color = colors.White}: {color?: string}) => (
  <LineDrawing stroke={color}>
    <Path d="m5 5 14 14M19 5 5 19" />
  </LineDrawing>
)

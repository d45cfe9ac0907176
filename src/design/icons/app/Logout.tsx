import {colors} from '#/design/tokens/colors'
import {Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const Logout = ({color = colors.White}: {color?: string}) => (
  <LineDrawing stroke={color}>
    <Path d="M13.5 3.75h-7.5a2 2 0 0 0-2 2v12.5a2 2 0 0 0 2 2h7.5M9.5 12h11M16.5 8l4 4-4 4" />
  </LineDrawing>
)

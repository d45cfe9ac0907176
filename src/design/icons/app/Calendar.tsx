import {colors} from '#/design/tokens/colors'
import {Path, Rect} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const Calendar = ({color = colors.White}: {color?: string}) => (
  <LineDrawing stroke={color}>
    <Rect x={3.75} y={4.75} width={16.5} height={15.5} rx={2} />
    <Path d="M8 2.75v4M16 2.75v4M3.75 9.5h16.5M10.5 13.6l1.9-1.2v5" />
  </LineDrawing>
)

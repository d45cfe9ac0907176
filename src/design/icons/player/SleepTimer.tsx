import {colors} from '#/design/tokens/colors'
import {Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const SleepTimer = ({color = colors.White}: {color?: string}) => (
  <LineDrawing stroke={color}>
    <Path d="M13.75 4.6a8.5 8.5 0 1 0 5.6 6M17.75 2.75h3.75l-3.75 4.5h3.75M6.75 11.75c.8.9 2.2.9 3 0M12.75 11.75c.8.9 2.2.9 3 0M9.5 16.5h3.5" />
  </LineDrawing>
)

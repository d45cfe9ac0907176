import {colors} from '#/design/tokens/colors'
import {Circle, Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const Clock = ({color = colors.White}: {color?: string}) => (
  <LineDrawing viewBox="0 -1 24 27" stroke={color}>
    <Circle cx={12} cy={12.5} r={9.25} />
    <Path d="M12 7v5.5h4.75" />
  </LineDrawing>
)

import {colors} from '#/design/tokens/colors'
import {Circle, Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const Share = ({color = colors.White}: {color?: string}) => (
  <LineDrawing viewBox="-2 -2 24 24" stroke={color}>
    <Path d="M15.5 3.75 4.5 10l11 6.25" />
    <Circle cx={15.5} cy={3.75} r={2.25} fill={color} />
    <Circle cx={4.5} cy={10} r={2.25} fill={color} />
    <Circle cx={15.5} cy={16.25} r={2.25} fill={color} />
  </LineDrawing>
)

import {colors} from '#/design/tokens/colors'
import {Circle, Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const AddCircle = ({width = 24, height = 24}: {width?: number; height?: number}) => (
  <LineDrawing width={width} height={height} stroke={colors.Black}>
    <Circle cx={12} cy={12} r={12} fill={colors.Highlight} stroke="none" />
    <Path d="M12 6.75v10.5M6.75 12h10.5" />
  </LineDrawing>
)

import {colors} from '#/design/tokens/colors'
import {Circle, Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

type AddCircleProps = {color?: string; colorPlus?: string; width?: number; height?: number}

export const AddCircle = ({color = colors.Highlight, colorPlus = colors.Black, width = 24, height = 24}: AddCircleProps) => (
  <LineDrawing width={width} height={height} stroke={colorPlus}>
    <Circle cx={12} cy={12} r={12} fill={color} stroke="none" />
    <Path d="M12 6.75v10.5M6.75 12h10.5" />
  </LineDrawing>
)

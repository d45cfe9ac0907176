import {Drawing} from '#/design/icons/Drawing'
import {colors} from '#/design/tokens/colors'
import {Circle, Path} from '#/platform/svg/svg'

type SuccessProps = {color?: string; checkColor?: string; width?: number; height?: number}

export const Success = ({color = colors.Highlight, checkColor = '#FFFFFF', width = 24, height = 24}: SuccessProps) => (
  <Drawing width={width} height={height}>
    <Circle cx={12} cy={12} r={12} fill={color} />
    <Path d="m10.35 17.4-5.1-5.1 1.5-1.5 3.6 3.6 6.9-7.6 1.5 1.4z" fill={checkColor} stroke={checkColor} strokeWidth={0.5} strokeLinejoin="round" />
  </Drawing>
)

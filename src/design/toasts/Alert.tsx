import {Drawing} from '#/design/icons/Drawing'
import {Circle, Path} from '#/platform/svg/svg'

export const Alert = ({color = '#C92727'}: {color?: string}) => (
  <Drawing viewBox="0 0 20 20" width={20} height={20}>
    <Circle cx={10} cy={10} r={10} fill={color} />
    <Path d="M10 5v6" stroke="#fff" strokeWidth={2} strokeLinecap="round" />
    <Circle cx={10} cy={14.6} r={1.2} fill="#fff" />
  </Drawing>
)

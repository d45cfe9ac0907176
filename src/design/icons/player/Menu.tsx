import {colors} from '#/design/tokens/colors'
import {Circle} from '#/platform/svg/svg'
import {Drawing} from '../Drawing'

export const Menu = ({color = colors.White}: {color?: string}) => (
  <Drawing fill={color}>
    <Circle cx={5} cy={12} r={1.75} />
    <Circle cx={12} cy={12} r={1.75} />
    <Circle cx={19} cy={12} r={1.75} />
  </Drawing>
)

import {colors} from '#/design/tokens/colors'
import {Path, Rect} from '#/platform/svg/svg'
import {Drawing} from '../Drawing'

export const Library = ({color = colors.HomeIcons}: {color?: string}) => (
  <Drawing viewBox="0 0 28 28" width={28} height={28} fill={color}>
    <Path d="M4.25 19v-4.25a9.75 9.75 0 0 1 19.5 0V19" fill="none" stroke={color} strokeWidth={2.5} strokeLinecap="round" />
    <Rect x={3} y={15.75} width={6.75} height={9.5} rx={2.25} />
    <Rect x={18.25} y={15.75} width={6.75} height={9.5} rx={2.25} />
  </Drawing>
)

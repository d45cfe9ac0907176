import {Drawing} from '#/design/icons/Drawing'
import {Path} from '#/platform/svg/svg'

export const BoldClose = ({color = '#000'}: {color?: string}) => (
  <Drawing viewBox="0 0 16 16" width={16} height={16}>
    <Path d="m2 2 12 12M14 2 2 14" fill={color} stroke={color} strokeWidth={1.5} strokeLinecap="round" />
  </Drawing>
)

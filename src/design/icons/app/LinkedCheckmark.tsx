import {Circle, Path, type SvgProps} from '#/platform/svg/svg'
import {Drawing} from '../Drawing'

export const LinkedCheckmark = (drawing: SvgProps) => (
  <Drawing width={24} height={24} {...drawing}>
    <Circle cx={12} cy={12} r={12} fill="#298546" />
    <Path d="m6.75 12.25 3.6 3.6 6.9-7.6" fill="none" stroke="#fff" strokeWidth={2} strokeLinecap="round" strokeLinejoin="round" />
  </Drawing>
)

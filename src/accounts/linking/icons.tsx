import {Drawing} from '#/design/icons/Drawing'
import {Circle, G, Line, Path, Rect, type SvgProps} from '#/platform/svg/svg'

const GREEN = '#298546'
const TEAL = '#094B4E'

export const SuccessCheckMark = (props: SvgProps) => (
  <Drawing viewBox="0 0 32 32" width={32} height={32} {...props}>
    <Circle cx={16} cy={16} r={14} fill={GREEN} stroke={TEAL} strokeWidth={4} />
    <Path d="m10.5 16.5 3.9 3.9 7.6-8.3" fill="none" stroke="#fff" strokeWidth={2} strokeLinecap="round" strokeLinejoin="round" />
  </Drawing>
)

/** The chain icon between two linked accounts. */
export const LinkIcon = (props: SvgProps) => (
  <Drawing viewBox="0 0 132 20" width={132} height={20} {...props}>
    <Line x1={2} y1={10} x2={130} y2={10} stroke={GREEN} strokeWidth={3} strokeLinecap="round" strokeDasharray="12 12" />
    <Rect x={46} width={40} height={20} fill={TEAL} />
    <G fill="none" stroke="#fff" strokeWidth={2} strokeLinecap="round">
      <Path d="M63 15h-3a5 5 0 0 1 0-10h3M69 5h3a5 5 0 0 1 0 10h-3" />
    </G>
    <Line x1={62.5} y1={10} x2={69.5} y2={10} stroke={GREEN} strokeWidth={2.5} strokeLinecap="round" />
  </Drawing>
)

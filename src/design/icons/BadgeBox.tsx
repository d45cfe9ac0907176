import {Rect, type SvgProps} from '#/platform/svg/svg'
import {Drawing} from './Drawing'

type BadgeProps = SvgProps & {boxWidth: number; outline?: string}

/** The black box of the content badges, `boxWidth` × 20, with an outline 1 inside the edge. */
export const BadgeBox = ({boxWidth, outline = '#696966', children, ...drawing}: BadgeProps) => (
  <Drawing viewBox={`0 0 ${boxWidth} 20`} {...drawing}>
    <Rect x={1} y={1} width={boxWidth - 2} height={18} rx={2} fill="#000" stroke={outline} />
    {children}
  </Drawing>
)

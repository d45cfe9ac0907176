import {Drawing} from '#/design/icons/Drawing'
import {Circle, Rect} from '#/platform/svg/svg'

const BASELINE = 18
const BARS = [
  [7, 2],
  [10, 7],
  [13, 12],
  [16, 5],
] as const

/** Marks the player's current episode. */
export const Playing = ({color = 'rgba(0,0,0,0.6)', barsColor = '#FFFFFF'}: {color?: string; barsColor?: string}) => (
  <Drawing testID="playing">
    <Circle cx={12} cy={12} r={12} fill={color} />
    {BARS.map(([left, height]) => (
      <Rect key={left} x={left} y={BASELINE - height} width={1} height={height} fill={barsColor} />
    ))}
  </Drawing>
)

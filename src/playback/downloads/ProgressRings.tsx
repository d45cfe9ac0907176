import {memo} from 'react'
import {colors} from '#/design/tokens/colors'
import {Circle, Svg} from '#/platform/svg/svg'

type ArcProps = {percent: number; center: number; radius: number; thickness: number; color: string}

/** Starts at the top and runs clockwise. */
function Arc({percent, center, radius, thickness, color}: ArcProps) {
  const length = 2 * Math.PI * radius
  return (
    <Circle
      cx={center}
      cy={center}
      r={radius}
      stroke={color}
      strokeWidth={thickness}
      strokeDasharray={[(length * percent) / 100, length]}
      transform={`rotate(-90 ${center} ${center})`}
    />
  )
}

/** A thin ring around a disc; both fill up with the progress. */
export const ProgressRings = memo(function ProgressRings({percent, size}: {percent: number; size: number}) {
  const center = size / 2
  const thickness = Math.floor((size - 2) / 2)
  return (
    <Svg width={size} height={size} fill="none">
      <Circle cx={center} cy={center} r={center - 0.5} stroke={colors.ButtonDisabled} strokeWidth={1} />
      <Arc percent={percent} center={center} radius={center - 0.5} thickness={1} color={colors.Highlight} />
      <Arc percent={percent} center={center} radius={center - 1 - thickness / 2} thickness={thickness} color={colors.HighlightDisabled} />
    </Svg>
  )
})

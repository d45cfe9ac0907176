import {useId} from 'react'
import {Defs, RadialGradient, Rect, Stop, Svg} from '#/platform/svg/svg'

type RadialGradientSVGProps = {
  /** In the centre. */
  colorTop?: string
  /** At the edge. */
  colorBottom?: string
  rectX?: string
  rectWidth?: string
}

export function RadialGradientSVG({colorTop = '#fff', colorBottom = '#000', rectX = '0', rectWidth = '100%'}: RadialGradientSVGProps) {
  const id = useId()
  return (
    <Svg width="100%" height="100%">
      <Defs>
        <RadialGradient id={id}>
          <Stop offset="0%" stopColor={colorTop} />
          <Stop offset="100%" stopColor={colorBottom} />
        </RadialGradient>
      </Defs>
      <Rect x={rectX} y={0} width={rectWidth} height="100%" fill={`url(#${id})`} />
    </Svg>
  )
}

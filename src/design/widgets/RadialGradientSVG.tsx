import {useId} from 'react'
import type {StyleProp, ViewStyle} from 'react-native'
import {Defs, RadialGradient, Rect, Stop, Svg} from '#/platform/svg/svg'

type RadialGradientSVGProps = {
  /** In the centre. */
  colorTop?: string
  /** At the edge. */
  colorBottom?: string
  opacityTop?: number
  opacityBottom?: number
  rectX?: string
  rectWidth?: string
  style?: StyleProp<ViewStyle>
}

export function RadialGradientSVG({
  colorTop = '#fff',
  colorBottom = '#000',
  opacityTop = 1,
  opacityBottom = 1,
  rectX = '0',
  rectWidth = '100%',
  style,
}: RadialGradientSVGProps) {
  const id = useId()
  return (
    <Svg width="100%" height="100%" style={style}>
      <Defs>
        <RadialGradient id={id}>
          <Stop offset="0%" stopColor={colorTop} stopOpacity={opacityTop} />
          <Stop offset="100%" stopColor={colorBottom} stopOpacity={opacityBottom} />
        </RadialGradient>
      </Defs>
      <Rect x={rectX} y={0} width={rectWidth} height="100%" fill={`url(#${id})`} />
    </Svg>
  )
}

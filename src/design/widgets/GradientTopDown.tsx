import {useId} from 'react'
import type {StyleProp, ViewStyle} from 'react-native'
import {colors} from '#/design/tokens/colors'
import {Defs, LinearGradient, Rect, Stop, Svg} from '#/platform/svg/svg'

type GradientTopDownProps = {
  colorTop?: string
  colorBottom?: string
  opacityTop?: number
  opacityBottom?: number
  height?: number | string
  style?: StyleProp<ViewStyle>
}

export function GradientTopDown({
  colorTop = colors.White,
  colorBottom = colors.Black,
  opacityTop = 1,
  opacityBottom = 1,
  height = '100%',
  style,
}: GradientTopDownProps) {
  const id = useId()
  return (
    <Svg width="100%" height={height} style={style}>
      <Defs>
        <LinearGradient id={id} x1="0%" y1="0%" x2="0%" y2="100%">
          <Stop offset="0%" stopColor={colorTop} stopOpacity={opacityTop} />
          <Stop offset="100%" stopColor={colorBottom} stopOpacity={opacityBottom} />
        </LinearGradient>
      </Defs>
      <Rect width="100%" height="100%" fill={`url(#${id})`} />
    </Svg>
  )
}

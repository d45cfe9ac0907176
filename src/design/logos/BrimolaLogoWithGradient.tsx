import {useId} from 'react'
import {Drawing} from '#/design/icons/Drawing'
import {Defs, LinearGradient, Path, Rect, Stop, type SvgProps} from '#/platform/svg/svg'
import {INITIAL} from './wordmark'

export function BrimolaLogoWithGradient(drawing: SvgProps) {
  const gradient = useId()
  return (
    <Drawing viewBox="0 0 72 72" width={72} height={72} {...drawing}>
      <Defs>
        <LinearGradient id={gradient} x1="0" y1="0" x2="0" y2="1">
          <Stop offset="0.488482" stopColor="#094B4E" />
          <Stop offset="1" stopColor="#006064" />
        </LinearGradient>
      </Defs>
      <Rect width={72} height={72} rx={6} fill="#fff" />
      <Rect width={72} height={72} rx={6} fill={`url(#${gradient})`} />
      <Path d={INITIAL} fill="#fff" transform="translate(20.8 17.5)" />
      <Rect x={1} y={1} width={70} height={70} rx={5} fill="none" stroke="#B9B9B9" strokeWidth={2} />
    </Drawing>
  )
}

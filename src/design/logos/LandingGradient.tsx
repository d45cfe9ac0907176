import {useId} from 'react'
import Svg, {Defs, LinearGradient, Rect, Stop} from 'react-native-svg'
import {colors} from '#/design/tokens/colors'

/** Lets the picture under it fade into the background. */
export function LandingGradient() {
  const gradient = useId()
  return (
    <Svg width="100%" height="100%">
      <Defs>
        <LinearGradient id={gradient} gradientUnits="userSpaceOnUse" x1="0%" y1="0%" x2="0%" y2="100%">
          <Stop offset="0" stopColor={colors.PrimaryBackground} stopOpacity={0.1} />
          <Stop offset="1" stopColor={colors.PrimaryBackground} />
        </LinearGradient>
      </Defs>
      <Rect width="100%" height="100%" fill={`url(#${gradient})`} />
    </Svg>
  )
}

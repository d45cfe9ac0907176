import {Drawing} from '#/design/icons/Drawing'
import {colors} from '#/design/tokens/colors'
import {G, Path} from '#/platform/svg/svg'
import {WORDMARK} from './wordmark'

type BrimolaPlusLogoProps = {color?: string; width?: number; height?: number}

export const BrimolaPlusLogo = ({color = colors.GoldenFizz, width = 140, height = 18}: BrimolaPlusLogoProps) => (
  <Drawing viewBox="0 0 279 37" width={width} height={height}>
    <G fill={color}>
      <Path d={WORDMARK} />
      <Path d="M263 7.5h8.5v6.75h6.75v8.5h-6.75v6.75h-8.5v-6.75h-6.75v-8.5h6.75z" />
    </G>
  </Drawing>
)

import {Drawing} from '#/design/icons/Drawing'
import {colors} from '#/design/tokens/colors'
import {Path} from '#/platform/svg/svg'
import {WORDMARK} from './wordmark'

type BrimolaLogoProps = {color?: string; width?: number; height?: number}

export const BrimolaLogo = ({color = colors.GoldenFizz, width = 125, height = 18}: BrimolaLogoProps) => (
  <Drawing viewBox="0 0 250 37" width={width} height={height}>
    <Path d={WORDMARK} fill={color} />
  </Drawing>
)

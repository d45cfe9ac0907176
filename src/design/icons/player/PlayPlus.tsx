import {colors} from '#/design/tokens/colors'
import {Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'
import {Lettering} from '../Lettering'

export const PlayPlus = ({color = colors.OffWhite, plusColor = colors.PlusIcon}: {color?: string; plusColor?: string}) => (
  <LineDrawing viewBox="0 0 43 36" width={40} height={35} stroke={color}>
    <Path d="M25.5 2.9a16.85 16.85 0 1 0 8.8 11" />
    <Path d="M13.75 10.75v14.5L26.5 18z" fill={color} />
    <Lettering word="B" centerX={32} centerY={6.25} height={9.5} color={color} weight={2} />
    <Path d="M39.25 3.5v5.5M36.5 6.25H42" stroke={plusColor} />
  </LineDrawing>
)

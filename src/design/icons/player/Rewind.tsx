import {colors} from '#/design/tokens/colors'
import {SKIP_SECONDS} from '#/platform/player/timeSteps'
import {Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'
import {Lettering} from '../Lettering'

export const Rewind = ({color = colors.White}: {color?: string}) => (
  <LineDrawing stroke={color}>
    <Path d="M6 6.3A8.75 8.75 0 1 0 11.5 4M14 1.25 11.25 4 14 6.75" />
    <Lettering word={`${SKIP_SECONDS.back}`} centerX={12} centerY={12.9} height={7} color={color} weight={1.7} />
  </LineDrawing>
)

import {colors} from '#/design/tokens/colors'
import {SKIP_SECONDS} from '#/platform/player/timeSteps'
import {Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'
import {Lettering} from '../Lettering'

export const FastForward = ({color = colors.White}: {color?: string}) => (
  <LineDrawing stroke={color}>
    <Path d="M18 6.3a8.75 8.75 0 1 1-5.5-2.3M10 1.25 12.75 4 10 6.75" />
    <Lettering word={`${SKIP_SECONDS.forward}`} centerX={12} centerY={12.9} height={7} color={color} weight={1.7} />
  </LineDrawing>
)

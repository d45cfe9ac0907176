import type {ReactNode} from 'react'
import {LineDrawing} from '#/design/icons/Drawing'
import {colors} from '#/design/tokens/colors'
import {Circle, Path} from '#/platform/svg/svg'

type SoundCircleProps = {circleFill?: string; circleFillOpacity?: number; testID?: string}

const Loudspeaker = ({circleFill = '#F05A22', circleFillOpacity = 1, testID, children}: SoundCircleProps & {children: ReactNode}) => (
  <LineDrawing viewBox="0 0 32 32" stroke={colors.White} testID={testID}>
    <Circle cx={16} cy={16} r={16} fill={circleFill} fillOpacity={circleFillOpacity} stroke="none" />
    <Path d="M8.5 13.5h3l4.5-3.5v12l-4.5-3.5h-3z" />
    {children}
  </LineDrawing>
)

export const OffCircle = (circle: SoundCircleProps) => (
  <Loudspeaker {...circle}>
    <Path d="m19 13.5 5 5M24 13.5l-5 5" />
  </Loudspeaker>
)

export const OnCircle = (circle: SoundCircleProps) => (
  <Loudspeaker {...circle}>
    <Path d="M19 13.5a3.5 3.5 0 0 1 0 5M21.5 11a7 7 0 0 1 0 10" />
  </Loudspeaker>
)

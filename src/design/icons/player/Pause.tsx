import {colors} from '#/design/tokens/colors'
import {Circle, Rect} from '#/platform/svg/svg'
import {Drawing} from '../Drawing'

type PauseProps = {color?: string; circleFill?: string; circleFillOpacity?: number; testID?: string}

export const Pause = ({color = colors.PrimaryBackground, circleFill = colors.PlayerControls, circleFillOpacity = 1, testID}: PauseProps) => (
  <Drawing viewBox="0 0 64 64" fill={color} testID={testID}>
    <Circle cx={32} cy={32} r={32} fill={circleFill} fillOpacity={circleFillOpacity} />
    <Rect x={24} y={17} width={3} height={30} rx={1.5} />
    <Rect x={37} y={17} width={3} height={30} rx={1.5} />
  </Drawing>
)

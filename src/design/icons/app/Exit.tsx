import {colors} from '#/design/tokens/colors'
import {Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

type ExitProps = {color?: string; width?: number; height?: number; testID?: string}

/** In the size of the other toolbar icons. */
export const ToolbarExit = ({color}: {color?: string}) => <Exit color={color} width={24} height={24} />

export const Exit = ({color = colors.White, width = 15, height = 15, testID}: ExitProps) => (
  <LineDrawing width={width} height={height} stroke={color} strokeWidth={1} testID={testID}>
    <Path d="m4 4 16 16M20 4 4 20" />
  </LineDrawing>
)

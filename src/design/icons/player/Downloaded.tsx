import {colors} from '#/design/tokens/colors'
import {Circle, Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

type DownloadedProps = {checkColor?: string; width?: number; height?: number}

export const Downloaded = ({checkColor = colors.ModalDarkText, width, height}: DownloadedProps) => (
  <LineDrawing width={width} height={height} stroke={checkColor}>
    <Circle cx={12} cy={12} r={12} fill={colors.Highlight} stroke="none" />
    <Path d="m7.75 10 3 3 5.5-6M7.75 17h8.5" />
  </LineDrawing>
)

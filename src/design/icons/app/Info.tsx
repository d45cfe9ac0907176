import {Circle, Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

type InfoProps = {width?: number; height?: number; testID?: string}

export const Info = ({width, height, testID = ''}: InfoProps) => (
  <LineDrawing width={width} height={height} stroke="#fff" testID={testID}>
    <Circle cx={12} cy={12} r={9.25} />
    <Path d="M12 11.25v5.25" />
    <Circle cx={12} cy={7.75} r={1} fill="#fff" stroke="none" />
  </LineDrawing>
)

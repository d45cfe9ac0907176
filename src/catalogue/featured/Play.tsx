import {LineDrawing} from '#/design/icons/Drawing'
import {Circle, Path} from '#/platform/svg/svg'

/** The play icon over artwork. */
export const Play = ({testID}: {testID?: string}) => (
  <LineDrawing stroke="#fff" strokeWidth={1} testID={testID}>
    <Circle cx={12} cy={12} r={12} fill="#000" fillOpacity={0.6} stroke="none" />
    <Path d="M9.5 7.5v9L17 12z" />
  </LineDrawing>
)

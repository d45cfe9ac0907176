import {LineDrawing} from '#/design/icons/Drawing'
import {Circle, Path} from '#/platform/svg/svg'

export const AddCircleWhite = () => (
  <LineDrawing stroke="#FFFFFF" strokeWidth={1}>
    <Circle cx={12} cy={12} r={9.5} />
    <Path d="M12 8v8M8 12h8" />
  </LineDrawing>
)

import {LineDrawing} from '#/design/icons/Drawing'
import {colors} from '#/design/tokens/colors'
import {Path} from '#/platform/svg/svg'

export const ClearForm = () => (
  <LineDrawing stroke={colors.Black} strokeWidth={3}>
    <Path d="m3 3 18 18M21 3 3 21" />
  </LineDrawing>
)

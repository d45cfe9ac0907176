import {LineDrawing} from '#/design/icons/Drawing'
import {colors} from '#/design/tokens/colors'
import {Path} from '#/platform/svg/svg'

export const Edit = () => (
  <LineDrawing stroke={colors.Highlight}>
    <Path d="M4.5 19.5l1-4.2L16.2 4.6a1.6 1.6 0 0 1 2.3 0l.9.9a1.6 1.6 0 0 1 0 2.3L8.7 18.5zM14 6.8l3.2 3.2" />
  </LineDrawing>
)

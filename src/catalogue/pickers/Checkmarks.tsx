import {LineDrawing} from '#/design/icons/Drawing'
import {colors} from '#/design/tokens/colors'
import {Path, Rect, type SvgProps} from '#/platform/svg/svg'

const Box = (drawing: SvgProps) => <LineDrawing viewBox="0 0 25 24" width={25} height={24} {...drawing} />

export const CheckmarkChecked = () => (
  <Box stroke="#fff">
    <Rect x={3.5} y={3} width={18} height={18} rx={4} fill={colors.Highlight} stroke="none" />
    <Path d="m8 12.3 3 3L17 9" strokeWidth={2} />
  </Box>
)

export const CheckmarkUnchecked = (drawing: SvgProps) => (
  <Box stroke="#fff" strokeWidth={1} {...drawing}>
    <Rect x={4} y={3.5} width={17} height={17} rx={3.5} />
  </Box>
)

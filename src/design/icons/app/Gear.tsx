import {LineDrawing} from '#/design/icons/Drawing'
import {colors} from '#/design/tokens/colors'
import {Circle, Path} from '#/platform/svg/svg'

const RIM =
  'M10.05 4.96L10.38 2.54L13.62 2.54L13.95 4.96A7.3 7.3 0 0 1 15.6 5.65L17.54 4.16L19.84 6.46L18.35 8.4A7.3 7.3 0 0 1 19.04 10.05L21.46 10.38L21.46 13.62L19.04 13.95A7.3 7.3 0 0 1 18.35 15.6L19.84 17.54L17.54 19.84L15.6 18.35A7.3 7.3 0 0 1 13.95 19.04L13.62 21.46L10.38 21.46L10.05 19.04A7.3 7.3 0 0 1 8.4 18.35L6.46 19.84L4.16 17.54L5.65 15.6A7.3 7.3 0 0 1 4.96 13.95L2.54 13.62L2.54 10.38L4.96 10.05A7.3 7.3 0 0 1 5.65 8.4L4.16 6.46L6.46 4.16L8.4 5.65A7.3 7.3 0 0 1 10.05 4.96z'

export const Gear = ({color = colors.White}: {color?: string}) => (
  <LineDrawing width={24} height={24} stroke={color}>
    <Path d={RIM} />
    <Circle cx={12} cy={12} r={3} />
  </LineDrawing>
)

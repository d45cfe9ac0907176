import {colors} from '#/design/tokens/colors'
import {Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const Search = ({color = colors.HomeIcons}: {color?: string}) => (
  <LineDrawing viewBox="0 0 25 24" width={25} height={24} stroke={color} strokeWidth={2.5}>
    <Path d="M18.25 10.25a7.5 7.5 0 1 1-15 0 7.5 7.5 0 0 1 15 0zM16.25 15.75l5.25 5.25" />
  </LineDrawing>
)

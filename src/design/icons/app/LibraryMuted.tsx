import {colors} from '#/design/tokens/colors'
import {Library} from './Library'

export const LibraryMuted = ({color = colors.HomeIconsUnselected}: {color?: string}) => <Library color={color} />

import {colors} from '#/design/tokens/colors'
import {Home} from './Home'

export const HomeMuted = ({color = colors.HomeIconsUnselected}: {color?: string}) => <Home color={color} />

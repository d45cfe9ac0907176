import {colors} from '#/design/tokens/colors'
import {Search} from './Search'

export const SearchMuted = ({color = colors.HomeIconsUnselected}: {color?: string}) => <Search color={color} />

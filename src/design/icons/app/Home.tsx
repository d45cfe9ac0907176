import {colors} from '#/design/tokens/colors'
import {Path} from '#/platform/svg/svg'
import {Drawing} from '../Drawing'

export const Home = ({color = colors.HomeIcons}: {color?: string}) => (
  <Drawing viewBox="0 0 28 28" width={28} height={28}>
    <Path
      d="M12.7 3.7a2 2 0 0 1 2.6 0l9 7.65a2 2 0 0 1 .7 1.5V23a2 2 0 0 1-2 2h-5.25v-6.5a1.25 1.25 0 0 0-1.25-1.25h-5a1.25 1.25 0 0 0-1.25 1.25V25H5a2 2 0 0 1-2-2V12.85a2 2 0 0 1 .7-1.5z"
      fill={color}
    />
  </Drawing>
)

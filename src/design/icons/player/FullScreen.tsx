import {Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const FullScreen = () => (
  <LineDrawing viewBox="0 0 19 20" width={19} height={20} stroke="#fff">
    <Path d="M1.5 7V2h5M12.5 2h5v5M17.5 13v5h-5M6.5 18h-5v-5" />
  </LineDrawing>
)

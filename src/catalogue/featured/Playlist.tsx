import {Drawing} from '#/design/icons/Drawing'
import {Lettering} from '#/design/icons/Lettering'
import {Rect} from '#/platform/svg/svg'

export const Playlist = () => (
  <Drawing viewBox="0 0 40 12" width={40} height={12}>
    <Rect width={40} height={12} rx={3} fill="#595959" />
    <Lettering word="PLAYLIST" centerX={20} centerY={6} height={6} color="#fff" />
  </Drawing>
)

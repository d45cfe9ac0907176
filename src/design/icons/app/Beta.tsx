import {Rect} from '#/platform/svg/svg'
import {Drawing} from '../Drawing'
import {Lettering} from '../Lettering'

export const Beta = () => (
  <Drawing viewBox="0 0 29.16 11.15" width={30} height={12}>
    <Rect width={29.16} height={11.15} rx={2} fill="#7744C8" />
    <Lettering word="BETA" centerX={14.58} centerY={5.575} height={6.2} color="#fff" />
  </Drawing>
)

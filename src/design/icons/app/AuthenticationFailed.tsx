import {colors} from '#/design/tokens/colors'
import {Circle, Path} from '#/platform/svg/svg'
import {Drawing} from '../Drawing'

export const AuthenticationFailed = () => (
  <Drawing viewBox="0 0 32 32" width={32} height={32}>
    <Circle cx={16} cy={16} r={16} fill={colors.AuthenticationFailed} />
    <Path d="M16 8.5V18" stroke="#fff" strokeWidth={3} strokeLinecap="round" />
    <Circle cx={16} cy={23.25} r={1.85} fill="#fff" />
  </Drawing>
)

import {Drawing} from '#/design/icons/Drawing'
import {Circle, Path} from '#/platform/svg/svg'

export const Delete = () => (
  <Drawing viewBox="0 0 32 32">
    <Circle cx={16} cy={16} r={16} fill="#F8162A" />
    <Path d="M8.5 16h15" stroke="#fff" strokeWidth={1} strokeLinecap="round" />
  </Drawing>
)

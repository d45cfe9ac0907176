import {Drawing} from '#/design/icons/Drawing'
import {Path, type SvgProps} from '#/platform/svg/svg'

export const EmailLogo = (props: SvgProps) => (
  <Drawing viewBox="0 0 16 16" width={16} height={16} {...props}>
    <Path
      fill="#000"
      d="M1.5 2.5h13A1.5 1.5 0 0 1 16 4v.2L8 9 0 4.2V4a1.5 1.5 0 0 1 1.5-1.5M0 5.7l8 4.8 8-4.8V12a1.5 1.5 0 0 1-1.5 1.5h-13A1.5 1.5 0 0 1 0 12z"
    />
  </Drawing>
)

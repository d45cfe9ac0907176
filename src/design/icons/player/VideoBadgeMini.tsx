import type {SvgProps} from '#/platform/svg/svg'
import {BadgeBox} from '../BadgeBox'
import {ScreenMark} from '../ScreenMark'

export const VideoBadgeMini = (drawing: SvgProps) => (
  <BadgeBox boxWidth={25} width={25} height={18} testID="video-badge-mini" {...drawing}>
    <ScreenMark centerX={12.5} />
  </BadgeBox>
)

import {AtmosMark} from '../AtmosMark'
import {BadgeBox} from '../BadgeBox'

export const AtmosBadge = ({width = 68, height = 18}: {width?: number; height?: number}) => (
  <BadgeBox boxWidth={70} width={width} height={height} testID="atmos-badge">
    <AtmosMark word="DOLBY ATMOS" centerX={35} centerY={10} height={8} />
  </BadgeBox>
)

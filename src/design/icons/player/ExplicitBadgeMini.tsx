import {BadgeBox} from '../BadgeBox'
import {Lettering} from '../Lettering'

export const ExplicitBadgeMini = ({height = 20}: {height?: number}) => (
  <BadgeBox boxWidth={18} width={18} height={height} testID="explicit-badge-mini">
    <Lettering word="E" centerX={9} centerY={10} height={9} color="#fff" weight={1.8} />
  </BadgeBox>
)

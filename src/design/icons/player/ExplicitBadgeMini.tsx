import type {StyleProp, ViewStyle} from 'react-native'
import {BadgeBox} from '../BadgeBox'
import {Lettering} from '../Lettering'

type ExplicitBadgeMiniProps = {width?: number; height?: number; style?: StyleProp<ViewStyle>}

export const ExplicitBadgeMini = ({width = 18, height = 20, style}: ExplicitBadgeMiniProps) => (
  <BadgeBox boxWidth={18} width={width} height={height} style={style} testID="explicit-badge-mini">
    <Lettering word="E" centerX={9} centerY={10} height={9} color="#fff" weight={1.8} />
  </BadgeBox>
)

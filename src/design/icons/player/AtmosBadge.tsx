import type {StyleProp, ViewStyle} from 'react-native'
import {AtmosMark} from '../AtmosMark'
import {BadgeBox} from '../BadgeBox'

type AtmosBadgeProps = {width?: number; height?: number; style?: StyleProp<ViewStyle>}

export const AtmosBadge = ({width = 68, height = 18, style}: AtmosBadgeProps) => (
  <BadgeBox boxWidth={70} width={width} height={height} style={style} testID="atmos-badge">
    <AtmosMark word="DOLBY ATMOS" centerX={35} centerY={10} height={8} />
  </BadgeBox>
)

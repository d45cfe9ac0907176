import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {ExplicitBadgeMini} from '#/design/icons/player/ExplicitBadgeMini'
import {VideoBadgeMini} from '#/design/icons/player/VideoBadgeMini'

type BadgeRowProps = {explicit?: boolean | null; video?: boolean; style?: StyleProp<ViewStyle>}

export function BadgeRow({explicit, video, style}: BadgeRowProps) {
  if (!explicit && !video) return null
  return (
    <View style={[styles.row, style]}>
      {explicit && <ExplicitBadgeMini height={18} />}
      {video && <VideoBadgeMini />}
    </View>
  )
}

const styles = StyleSheet.create({row: {flexDirection: 'row', marginTop: 4}})

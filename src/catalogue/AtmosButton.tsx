import {StyleSheet, TouchableOpacity} from 'react-native'
import {useAppDispatch} from '#/data/store/hooks'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Info} from '#/design/icons/app/Info'
import {AtmosBadge} from '#/design/icons/player/AtmosBadge'
import {showAtmosInfo} from './AtmosInfo'

const SLOP = {top: 13, bottom: 13, left: 0, right: 0}

/** The Dolby Atmos badge. A press opens an explanation. */
export function AtmosButton() {
  const dispatch = useAppDispatch()
  return (
    <TouchableOpacity
      style={styles.button}
      onPress={() => dispatch(showAtmosInfo())}
      hitSlop={SLOP}
      accessibilityRole={AccessibilityRole.BUTTON}
      accessibilityLabel="Atmos"
    >
      <AtmosBadge width={68} height={18} />
      <Info width={16} height={16} />
    </TouchableOpacity>
  )
}

const styles = StyleSheet.create({button: {flexDirection: 'row', alignItems: 'center', gap: 6}})

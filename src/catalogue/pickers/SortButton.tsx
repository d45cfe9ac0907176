import {type StyleProp, StyleSheet, TouchableOpacity, type ViewStyle} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {LineDrawing} from '#/design/icons/Drawing'
import {colors} from '#/design/tokens/colors'
import {Path} from '#/platform/svg/svg'

type SortButtonProps = {onPress?: () => void; style?: StyleProp<ViewStyle>; testID?: string; enabled?: boolean}

const SLOP = {top: 10, bottom: 10, left: 10, right: 10}

export function SortButton({onPress, style, testID, enabled = true}: SortButtonProps) {
  const disabled = !onPress || !enabled
  return (
    <TouchableOpacity
      onPress={onPress}
      disabled={disabled}
      style={[styles.button, style]}
      hitSlop={SLOP}
      accessibilityLabel="Sort Options"
      accessibilityRole={AccessibilityRole.BUTTON}
      testID={testID}
    >
      <Sort color={disabled ? colors.ButtonDisabled : colors.White} />
    </TouchableOpacity>
  )
}

const Sort = ({color = colors.White}: {color?: string}) => (
  <LineDrawing viewBox="0 0 14 18" stroke={color}>
    <Path d="M4 11V1M.6 4.4 4 1l3.4 3.4M10 7v10M6.6 13.6 10 17l3.4-3.4" />
  </LineDrawing>
)

const styles = StyleSheet.create({button: {width: 14, height: 18}})

import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {colors} from '#/design/tokens/colors'
import {filledShare} from './filledShare'

type ProgressBarProps = {
  /** 0 to 100. */
  percent?: number | null
  borderHasBottomRadius?: boolean
  borderHasRadius?: boolean
  containerStyle?: StyleProp<ViewStyle>
  rightBarStyle?: StyleProp<ViewStyle>
}

export function ProgressBar({percent = 0, borderHasBottomRadius = true, borderHasRadius = false, containerStyle, rightBarStyle}: ProgressBarProps) {
  const filled = filledShare(percent)
  if (!filled) return null
  const isFull = filled === 100
  return (
    <View style={[styles.bar, containerStyle]} testID="progress-bar-simple">
      <View
        style={[
          styles.filled,
          {width: `${filled}%`},
          borderHasBottomRadius && styles.bottomLeft,
          borderHasBottomRadius && isFull && styles.bottomRight,
          borderHasRadius && styles.leftEnd,
        ]}
      />
      {!isFull && <View style={[styles.rest, {width: `${100 - filled}%`}, styles.bottomRight, borderHasRadius && styles.rightEnd, rightBarStyle]} />}
    </View>
  )
}

const styles = StyleSheet.create({
  bar: {flexDirection: 'row', flexShrink: 1, width: '100%', height: 8},
  filled: {backgroundColor: colors.ProgressBar},
  rest: {backgroundColor: colors.ProgressBarUnfilledAlpha},
  bottomLeft: {borderBottomLeftRadius: 2},
  bottomRight: {borderBottomRightRadius: 2},
  leftEnd: {borderTopLeftRadius: 4, borderBottomLeftRadius: 4},
  rightEnd: {borderTopRightRadius: 4, borderBottomRightRadius: 4},
})

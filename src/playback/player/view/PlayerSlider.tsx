import {type ImageURISource, StyleSheet, View} from 'react-native'
import blankScrub from '#/assets/images/progressBar/blankScrub.png'
import indicatorScrub from '#/assets/images/progressBar/indicatorScrub.png'
import maxTrackEdge from '#/assets/images/progressBar/maxTrackEdge.png'
import minTrackEdge from '#/assets/images/progressBar/minTrackEdge.png'
import {formatTimeForPlayer} from '#/data/content/displayTexts'
import {asOneElement} from '#/design/accessibility/oneElement'
import {AccessibilityActions, AccessibilityRole} from '#/design/accessibility/vocabulary'
import {colors} from '#/design/tokens/colors'
import {phone} from '#/platform/phone/phone'
import {Slider} from '#/platform/slider/Slider'

type PlayerSliderProps = {
  /** Seconds, as all values of the slider. */
  duration: number
  position: number
  onSeek?: (position: number) => void
  onSlidingStart?: () => void
  onSlidingComplete?: (position: number) => void
  /** White, and without a thumb. */
  forVideo?: boolean
}

/** A share of the whole, for a swipe of a screen reader's listener. */
const STEP = 0.05

/** The slider's types know of addresses only. */
const shipped = (picture: number) => picture as unknown as ImageURISource

export function PlayerSlider({duration, position, onSeek, onSlidingStart, onSlidingComplete, forVideo = false}: PlayerSliderProps) {
  const look =
    phone.os === 'ios'
      ? {
          thumbImage: shipped(forVideo ? blankScrub : indicatorScrub),
          minimumTrackImage: shipped(minTrackEdge),
          maximumTrackImage: shipped(maxTrackEdge),
          tapToSeek: true,
        }
      : {thumbTintColor: forVideo ? colors.Transparent : colors.ProgressBar, step: 1}
  const spoken = {accessibilityLabel: 'Playback position', accessibilityValue: {text: formatTimeForPlayer(position)}}
  // The system's own slider has no name, and knows only its length in points.
  const element = asOneElement({
    ...spoken,
    accessibilityRole: AccessibilityRole.ADJUSTABLE,
    accessibilityActions: [{name: AccessibilityActions.INCREMENT}, {name: AccessibilityActions.DECREMENT}],
    onAccessibilityAction({nativeEvent}) {
      const step = nativeEvent.actionName === AccessibilityActions.INCREMENT ? STEP : -STEP
      const target = Math.min(duration, Math.max(0, position + step * duration))
      onSlidingStart?.()
      onSeek?.(target)
      onSlidingComplete?.(target)
    },
  })
  return (
    <View {...element} style={styles.container} testID="progress-bar">
      <Slider
        {...look}
        style={styles.slider}
        minimumValue={0}
        maximumValue={duration || 1}
        value={position}
        onValueChange={onSeek}
        onSlidingStart={onSlidingStart}
        onSlidingComplete={onSlidingComplete}
        minimumTrackTintColor={forVideo ? colors.White : colors.ProgressBar}
        maximumTrackTintColor={colors.ProgressBarUnfilled}
        {...spoken}
        testID="progress-bar-slider"
      />
    </View>
  )
}

const styles = StyleSheet.create({
  container: {alignItems: 'center', justifyContent: 'center'},
  // Android itself draws the track shorter than the view.
  slider: {height: 20, width: phone.os === 'ios' || typeof document !== 'undefined' ? '100%' : '108%'},
})

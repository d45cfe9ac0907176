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
  /** In seconds, like all values of the slider. */
  duration: number
  position: number
  onSeek?: (position: number) => void
  onSlidingStart?: () => void
  onSlidingComplete?: (position: number) => void
  /** With a white track. */
  forVideo?: boolean
  /** Hides the thumb. */
  overrideThumbImage?: boolean
}

/** Fraction of the duration that a screen reader's adjust gesture moves. */
const STEP = 0.05

/** The slider accepts bundled images too, but its types only allow URIs. */
const bundled = (picture: number) => picture as unknown as ImageURISource

export function PlayerSlider({
  duration,
  position,
  onSeek,
  onSlidingStart,
  onSlidingComplete,
  forVideo = false,
  overrideThumbImage = forVideo,
}: PlayerSliderProps) {
  const appearance =
    phone.os === 'ios'
      ? {
          thumbImage: bundled(overrideThumbImage ? blankScrub : indicatorScrub),
          minimumTrackImage: bundled(minTrackEdge),
          maximumTrackImage: bundled(maxTrackEdge),
          tapToSeek: true,
        }
      : {thumbTintColor: overrideThumbImage ? colors.Transparent : colors.ProgressBar, step: 1}
  const accessibility = {accessibilityLabel: 'Playback position', accessibilityValue: {text: formatTimeForPlayer(position)}}
  // The native slider has no label, and exposes only its own value range.
  const element = asOneElement({
    ...accessibility,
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
        {...appearance}
        style={styles.slider}
        minimumValue={0}
        maximumValue={duration || 1}
        value={position}
        onValueChange={onSeek}
        onSlidingStart={onSlidingStart}
        onSlidingComplete={onSlidingComplete}
        minimumTrackTintColor={forVideo ? colors.White : colors.ProgressBar}
        maximumTrackTintColor={colors.ProgressBarUnfilled}
        {...accessibility}
        testID="progress-bar-slider"
      />
    </View>
  )
}

const styles = StyleSheet.create({
  container: {alignItems: 'center', justifyContent: 'center'},
  // Android renders the track shorter than its view.
  slider: {height: 20, width: phone.os === 'ios' || typeof document !== 'undefined' ? '100%' : '108%'},
})

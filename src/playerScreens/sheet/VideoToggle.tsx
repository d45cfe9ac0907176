import {StyleSheet, TouchableOpacity, View} from 'react-native'
import {useAppSelector} from '#/data/store/hooks'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Beta} from '#/design/icons/app/Beta'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {TOGGLE_STATE, type ToggleState} from './videoMode'

type VideoToggleProps = {
  selectedState?: ToggleState
  /** Called on every press, also on the selected segment. */
  trackAnalyticsCallback: (pressed: ToggleState) => void
  doWhenToggled?: (toggled: {pressed: ToggleState}) => void
}

const SEGMENTS = [
  {state: TOGGLE_STATE.AUDIO, label: 'Audio'},
  {state: TOGGLE_STATE.VIDEO, label: 'Video'},
]

/** A segmented control for audio and video. */
export function VideoToggle({selectedState = TOGGLE_STATE.AUDIO, trackAnalyticsCallback, doWhenToggled = () => {}}: VideoToggleProps) {
  const showsBeta = useAppSelector(state => state.config.video.showBetaTag ?? true)
  return (
    <View style={styles.toggle} accessibilityRole={AccessibilityRole.RADIOGROUP}>
      {SEGMENTS.map(({state, label}) => {
        const isSelected = state === selectedState
        const press = () => {
          if (!isSelected) doWhenToggled({pressed: state})
          trackAnalyticsCallback(state)
        }
        return (
          <TouchableOpacity
            key={state}
            style={[styles.segment, state === TOGGLE_STATE.AUDIO ? styles.left : styles.right, isSelected && styles.selected]}
            onPress={press}
            hitSlop={SLOP}
            accessibilityRole={AccessibilityRole.RADIO}
            aria-checked={isSelected}
            testID={`${state}-state${isSelected ? '-selected' : ''}`}
          >
            <Text textStyle={isSelected ? 'heading16' : 'body16regular'} maxFontSizeMultiplier={1.2}>
              {label}
            </Text>
          </TouchableOpacity>
        )
      })}
      {showsBeta && (
        <View style={styles.beta}>
          <Beta />
        </View>
      )}
    </View>
  )
}

const SLOP = {top: 6, bottom: 6, left: 0, right: 0}

const styles = StyleSheet.create({
  // Negative margins, so that it is vertically centered with the smaller icons beside it.
  toggle: {flexDirection: 'row', marginVertical: -4},
  segment: {width: 72, height: 32, alignItems: 'center', justifyContent: 'center', backgroundColor: colors.VideoToggleUnselected},
  selected: {backgroundColor: colors.VideoToggleSelected},
  left: {borderTopLeftRadius: 4, borderBottomLeftRadius: 4},
  right: {borderTopRightRadius: 4, borderBottomRightRadius: 4},
  beta: {position: 'absolute', top: -4, right: -7, pointerEvents: 'none'},
})

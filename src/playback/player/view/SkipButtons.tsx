import {type ComponentType, useContext} from 'react'
import {StyleSheet} from 'react-native'
import {trackPlaybackControls} from '#/data/analytics/track'
import {useAppSelector, useSelectorRef} from '#/data/store/hooks'
import {getSkipSeconds, isPaused} from '#/data/store/selectors'
import {FastForward} from '#/design/icons/player/FastForward'
import {Rewind} from '#/design/icons/player/Rewind'
import {TouchableIcon} from '#/design/primitives/TouchableIcon'
import {colors} from '#/design/tokens/colors'
import {SKIP_SECONDS} from '#/platform/player/timeSteps'
import {MediaAPIContext} from '../contexts'

export const SkipBackButton = () => <SkipButton direction="back" icon={Rewind} label="Skips back button" skip={useContext(MediaAPIContext).skipBackward} />
export const SkipForwardButton = () => (
  <SkipButton direction="forward" icon={FastForward} label="Skip forward button" skip={useContext(MediaAPIContext).skipForward} />
)

type SkipButtonProps = {direction: keyof typeof SKIP_SECONDS; icon: ComponentType<{color?: string}>; label: string; skip: (resumeAfter: boolean) => void}

function SkipButton({direction, icon, label, skip}: SkipButtonProps) {
  const paused = useSelectorRef(isPaused)
  const seconds = useAppSelector(state => getSkipSeconds(state, direction))
  const press = () => {
    // Keeps playing after the skip if it was playing.
    skip(!paused.current)
    // The label names the button, whatever the configured seconds are.
    trackPlaybackControls(`${SKIP_SECONDS[direction]}s`, direction)
  }
  return (
    <TouchableIcon
      IconComponent={icon}
      iconColor={colors.White}
      containerStyle={styles.button}
      onPress={press}
      hitSlop={SLOP}
      accessible
      accessibilityLabel={label}
      accessibilityHint={`Skips ${direction} ${seconds} seconds`}
      testID={`player-skip-${direction}-button`}
    />
  )
}

const SLOP = {top: 12, bottom: 12}
const styles = StyleSheet.create({button: {flex: 1, height: 32}})

import {useContext} from 'react'
import {StyleSheet} from 'react-native'
import {trackPlaybackControls} from '#/core/analytics/track'
import {useSelectorRef} from '#/data/store/hooks'
import {isPaused} from '#/data/store/selectors'
import {FastForward} from '#/design/icons/player/FastForward'
import {Rewind} from '#/design/icons/player/Rewind'
import {TouchableIcon} from '#/design/primitives/TouchableIcon'
import {colors} from '#/design/tokens/colors'
import {SKIP_SECONDS} from '#/platform/player/timeSteps'
import {MediaAPIContext} from '../contexts'

export function SkipBackButton() {
  const {skipBackward} = useContext(MediaAPIContext)
  const press = useSkip(skipBackward, `${SKIP_SECONDS.back}s`, 'back')
  return (
    <TouchableIcon
      IconComponent={Rewind}
      iconColor={colors.White}
      containerStyle={styles.button}
      onPress={press}
      accessible
      accessibilityLabel="Skips back button"
      accessibilityHint={`Skips back ${SKIP_SECONDS.back} seconds`}
      testID="player-skip-back-button"
    />
  )
}

export function SkipForwardButton() {
  const {skipForward} = useContext(MediaAPIContext)
  const press = useSkip(skipForward, `${SKIP_SECONDS.forward}s`, 'forward')
  return (
    <TouchableIcon
      IconComponent={FastForward}
      iconColor={colors.White}
      containerStyle={styles.button}
      onPress={press}
      accessible
      accessibilityLabel="Skip forward button"
      accessibilityHint={`Skips forward ${SKIP_SECONDS.forward} seconds`}
      testID="player-skip-forward-button"
    />
  )
}

/** Whoever was listening listens on after the jump. */
function useSkip(skip: (resumeAfter: boolean) => void, time: string, direction: string) {
  const paused = useSelectorRef(isPaused)
  return () => {
    skip(!paused.current)
    trackPlaybackControls(time, direction)
  }
}

const styles = StyleSheet.create({button: {flex: 1, height: 32}})

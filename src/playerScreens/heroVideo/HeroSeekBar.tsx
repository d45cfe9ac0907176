/*
 * Shows a slider with the elapsed time at its left and the remaining time at its right, holding no
 * state: position comes in from the parent, and a seek goes back out through onSeek.
 */
import {StyleSheet, View} from 'react-native'
import {getPlayerTrackTimes} from '#/data/content/displayTexts'
import {Text} from '#/design/Text'
import {PlayerSlider} from '#/playback/player/view/PlayerSlider'

/** Times are in seconds. */
type HeroSeekBarProps = {position: number; duration: number; onSeek: (position: number) => void}

export function HeroSeekBar({position, duration, onSeek}: HeroSeekBarProps) {
  const {timeElapsed, timeRemaining} = getPlayerTrackTimes({position, duration})
  // The minus sign waits for a known duration, so before loading, at duration 0, the remaining
  // time has none.
  return (
    <View style={styles.bar}>
      <PlayerSlider duration={duration} position={position} onSeek={onSeek} />
      <View style={styles.times}>
        <Text textStyle="body12" testID="playback-time">
          {timeElapsed}
        </Text>
        <Text textStyle="body12" testID="remaining-time">
          {duration > 0 ? `-${timeRemaining}` : timeRemaining}
        </Text>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  bar: {marginTop: 16, marginHorizontal: 20},
  times: {flexDirection: 'row', justifyContent: 'space-between'},
})

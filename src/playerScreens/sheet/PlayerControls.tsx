import {memo} from 'react'
import {StyleSheet, TouchableOpacity, View} from 'react-native'
import {isAutomation} from '#/core/env'
import {PLAYER_SPEED_MODAL_KEY} from '#/core/names/modalKeys'
import {SLEEP_TIMER_OFF} from '#/core/names/player'
import {ANALYTICS_ITEM_SELECTED_VALUES, ANALYTICS_SCREEN_NAMES, EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {setModal} from '#/data/modal/modal'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {PlayPauseButton} from '#/design/episode/PlayPauseButton'
import {SleepTimer} from '#/design/icons/player/SleepTimer'
import {TouchableIcon} from '#/design/primitives/TouchableIcon'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {DEFAULT_FONT} from '#/design/tokens/fonts'
import {GradientTopDown} from '#/design/widgets/GradientTopDown'
import {PlayerControlProgressBar} from '#/playback/player/view/PlayerControlProgressBar'
import {SkipBackButton, SkipForwardButton} from '#/playback/player/view/SkipButtons'
import {usePlayPause} from '#/playback/player/view/usePlayPause'
import {overPlayer} from './HalfSheet'
import {PlayerSpeedModal} from './PlayerSpeedModal'
import {openSleepTimer} from './SleepTimerSheet'
import {EpisodeTitleButton, SeriesTitleButton} from './TitleButtons'

export const PlayerControls = memo(function PlayerControls() {
  return (
    <View style={styles.block}>
      <PlayerControlsBackground />
      <SeriesTitleButton />
      <EpisodeTitleButton />
      <PlayerControlProgressBar progressBarStyle={styles.progress} />
      <View style={styles.row}>
        <SpeedButton />
        <SkipBackButton />
        <PlayPause />
        <SkipForwardButton />
        <SleepTimerButton />
      </View>
    </View>
  )
})

const PlayerControlsBackground = () => <GradientTopDown colorTop="#000" colorBottom={colors.PrimaryBackground} style={StyleSheet.absoluteFill} />

const trackIcon = (object_label: string) =>
  trackEvent(EVENTS.ITEM_SELECTED, {object_label, object_type: ANALYTICS_ITEM_SELECTED_VALUES.ICON, screen_name: ANALYTICS_SCREEN_NAMES.PLAYER})

function SpeedButton() {
  const dispatch = useAppDispatch()
  const speed = useAppSelector(state => state.audioPlayer.speed)
  const open = () => {
    dispatch(setModal(PLAYER_SPEED_MODAL_KEY, {renderChild: () => <PlayerSpeedModal speed={speed} />, style: overPlayer}))
    trackIcon('Playback Speed')
  }
  return (
    <TouchableOpacity
      style={styles.side}
      onPress={open}
      accessible={!isAutomation}
      accessibilityRole={AccessibilityRole.BUTTON}
      accessibilityLabel={`Playback speed ${speed}x`}
      testID="player-1x-button"
    >
      <Text
        style={[styles.speed, {color: speed === 1 ? colors.White : colors.PlayerSpeedSelected}]}
        maxFontSizeMultiplier={1}
        numberOfLines={1}
        adjustsFontSizeToFit
        testID="player-speed"
      >
        {`${speed}x`}
      </Text>
    </TouchableOpacity>
  )
}

function PlayPause() {
  const {isPlaying, loading, onPress} = usePlayPause()
  return <PlayPauseButton isPlaying={isPlaying} loading={loading} onPress={onPress} containerStyle={styles.play} testIdPrefix="player-" />
}

const TimerIcon = ({color}: {color?: string}) => (
  <View style={styles.sleepTimer}>
    <SleepTimer color={color} />
  </View>
)

function SleepTimerButton() {
  const dispatch = useAppDispatch()
  const isOn = useAppSelector(state => state.audioPlayer.sleepTimerValue !== SLEEP_TIMER_OFF)
  const open = () => {
    dispatch(openSleepTimer())
    trackIcon('Sleep Timer')
  }
  return (
    <View style={styles.side}>
      <TouchableIcon
        IconComponent={TimerIcon}
        iconColor={isOn ? colors.PlayerControls : colors.White}
        label={isOn ? 'On' : undefined}
        labelStyle={styles.on}
        onPress={open}
        hitSlop={8}
        accessible
        accessibilityLabel="Sleep timer button"
        accessibilityHint="Opens sleep timer modal"
        testID={`player-sleep-timer-button-${isOn ? 'on' : 'off'}`}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  block: {width: '100%', backgroundColor: colors.PrimaryBackground},
  progress: {margin: 22},
  row: {flexDirection: 'row', alignItems: 'center', paddingHorizontal: '4%'},
  // Wide enough for the longest speed, so that the play button stays centered.
  side: {width: 66, height: 44, alignItems: 'center', justifyContent: 'center'},
  speed: {width: '100%', fontFamily: DEFAULT_FONT.FONT_100, fontSize: 28, lineHeight: 32, height: 28, textAlign: 'center'},
  play: {width: 64, height: 64},
  sleepTimer: {width: 32, height: 32},
  // Absolute, so that the icon does not move.
  on: {position: 'absolute', top: 32, color: colors.PlayerControls, fontSize: 10, lineHeight: 12},
})

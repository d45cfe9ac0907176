import {StyleSheet, TouchableOpacity, View} from 'react-native'
import {isAutomation} from '#/core/env'
import {ANALYTICS_ITEM_SELECTED_VALUES, ANALYTICS_SCREEN_NAMES, EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {formatDuration} from '#/data/content/displayTexts'
import type {Episode} from '#/data/content/records'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {isLocked} from '#/data/store/selectors'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {AccessibilityRole, ImportantForAccessibility, importance} from '#/design/accessibility/vocabulary'
import {ButtonFilled} from '#/design/ButtonFilled'
import {PlayPauseButton} from '#/design/episode/PlayPauseButton'
import {ProgressBar} from '#/design/episode/ProgressBar'
import {Text} from '#/design/Text'
import {Success} from '#/design/toasts/Success'
import {colors} from '#/design/tokens/colors'
import {useWaiting} from '#/design/useWaiting'
import {navigateToPlayerWithEpisode} from '#/playback/player/entry'
import {useProgressBar} from '#/playback/player/progress/useProgressBar'
import {usePlayPause} from '#/playback/player/view/usePlayPause'
import {markAsPlayed} from '../markAsPlayed'

type EpisodePlayerProps = {
  episode: Episode
  isCuratedMix?: boolean
  curatedMixId?: string | null
}

/** Plays or resumes the episode, and marks it as played or unplayed. */
export function EpisodePlayer({episode, isCuratedMix = false, curatedMixId = null}: EpisodePlayerProps) {
  const dispatch = useAppDispatch()
  const isEntitled = useIsEntitled()
  const isPlusOnly = useAppSelector(state => isLocked(state, episode))
  const progress = useProgressBar(episode, isEntitled)
  const {isWaiting, waitFor} = useWaiting()

  const play = () => {
    trackEvent(EVENTS.ITEM_SELECTED, {
      episode_id: episode.id,
      episode_title: episode.title,
      object_label: 'Play',
      object_type: ANALYTICS_ITEM_SELECTED_VALUES.BUTTON,
      screen_name: ANALYTICS_SCREEN_NAMES.EPISODE_DETAILS,
    })
    void waitFor(dispatch(navigateToPlayerWithEpisode({episode, isCuratedMix, curatedMixId})))
  }
  return (
    <View style={styles.block}>
      {progress.isProgressBarVisible ? (
        <ProgressRow episode={episode} {...progress} isWaiting={isWaiting} onStart={play} />
      ) : (
        <ButtonFilled
          title="play"
          onPress={play}
          isProcessing={isWaiting}
          accessible={!isAutomation}
          accessibilityLabel="Play"
          buttonTextStyle="buttonLarge"
          hitSlop={10}
          style={styles.play}
        />
      )}
      {isPlusOnly ? (
        <View style={styles.mark} />
      ) : (
        <MarkAsButton isMarkedPlayed={progress.isMarkedPlayed} onPress={() => void dispatch(markAsPlayed(episode, !progress.isMarkedPlayed))} />
      )}
    </View>
  )
}

type ProgressRowProps = Pick<ReturnType<typeof useProgressBar>, 'isControlledByAudioPlayer' | 'progressPercent' | 'timeRemaining'> & {
  episode: Episode
  isWaiting: boolean
  onStart: () => void
}

/** Progress and play button of an episode that was started, or is in the player. */
function ProgressRow({episode, isControlledByAudioPlayer: isLoaded, progressPercent, timeRemaining, isWaiting, onStart}: ProgressRowProps) {
  const player = usePlayPause()
  const isEntitled = useIsEntitled()
  const isPlaying = isLoaded && player.isPlaying
  const heading = isLoaded ? 'Now Playing' : 'Continue Listening'
  const hasLength = Boolean(formatDuration(episode.duration, episode.durationPlus, isEntitled))
  const label = `${heading} ${isPlaying ? 'Pause' : 'Play'}${hasLength ? `, remaining time ${timeRemaining} minutes` : ''}`
  return (
    <TouchableOpacity
      onPress={() => (isLoaded ? void player.onPress() : onStart())}
      accessible={!isAutomation}
      accessibilityLabel={label}
      accessibilityRole={AccessibilityRole.BUTTON}
    >
      <View {...importance(ImportantForAccessibility.IF_NO_AUTOMATION_THEN_NO_HIDE_DESCENDANTS)}>
        <Text textStyle="heading14">{heading}</Text>
        <View style={styles.progress}>
          <View style={styles.glyph}>
            <PlayPauseButton
              disabled
              isPlaying={isPlaying}
              loading={isLoaded && player.loading}
              isWaiting={isWaiting}
              containerStyle={styles.icon}
              testIdPrefix="episode-player-"
            />
          </View>
          <View style={styles.bar}>
            <ProgressBar percent={progressPercent} borderHasRadius rightBarStyle={styles.remaining} />
          </View>
          {hasLength && (
            <Text textStyle="body12" style={styles.minutes} testID="episode-player-time-remaining">
              {`${timeRemaining}m left`}
            </Text>
          )}
        </View>
      </View>
    </TouchableOpacity>
  )
}

const MarkAsButton = ({isMarkedPlayed, onPress}: {isMarkedPlayed: boolean; onPress: () => void}) => (
  <TouchableOpacity onPress={onPress} style={styles.mark} hitSlop={10} accessible={!isAutomation} accessibilityRole={AccessibilityRole.BUTTON}>
    <Success color={isMarkedPlayed ? colors.Highlight : 'transparent'} checkColor={isMarkedPlayed ? colors.Black : colors.White} />
    <Text textStyle="heading14" style={styles.markText} maxFontSizeMultiplier={1} testID="mark-as-played-unplayed">
      {`Mark as ${isMarkedPlayed ? 'Unplayed' : 'Played'}`}
    </Text>
  </TouchableOpacity>
)

const styles = StyleSheet.create({
  block: {marginHorizontal: 20},
  play: {alignSelf: 'center', width: 202, height: 33, marginTop: 16, marginBottom: 21},
  progress: {flexDirection: 'row', alignItems: 'center', marginVertical: 12},
  glyph: {pointerEvents: 'none', marginRight: 12},
  icon: {width: 24, height: 24},
  bar: {flex: 1},
  remaining: {backgroundColor: colors.CloudyBlue},
  minutes: {marginLeft: 12, lineHeight: 16},
  mark: {flexDirection: 'row', alignItems: 'center', justifyContent: 'center', minHeight: 24},
  markText: {marginLeft: 10, lineHeight: 14, marginTop: 4},
})

import {useEffect} from 'react'
import {StyleSheet, TouchableOpacity, View} from 'react-native'
import Animated, {type SharedValue, useAnimatedStyle} from 'react-native-reanimated'
import playingAnimation from '#/assets/gifs/Playing.gif'
import {isAutomation} from '#/core/env'
import {decode} from '#/core/text'
import {getDurationDisplay, getEpisodeMetadata} from '#/data/content/displayTexts'
import type {Episode} from '#/data/content/records'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {isEpisodePlaying} from '#/data/store/selectors'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {AccessibilityRole, ImportantForAccessibility, importance} from '#/design/accessibility/vocabulary'
import {DotSeparatedText} from '#/design/episode/DotSeparatedText'
import {PlayPauseButton} from '#/design/episode/PlayPauseButton'
import {Image} from '#/design/primitives/Image'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {useWaiting} from '#/design/useWaiting'
import {navigateToPlayerWithEpisodeId} from '#/playback/player/entry'
import {getTimeLeft, useSeriesContinueListening} from './useSeriesContinueListening'

type ContinueListeningUpNextProps = {
  /** While false, it only loads the episode, so that the page does not jump if there is none. */
  isShown: boolean
  /** Called with whether there is an episode to continue, once that is known. */
  episodeFoundCallback: (found: boolean) => void
  hasSeasons: boolean
  seriesID?: string
  opacity: SharedValue<number>
  zIndex: number
}

/** A card with the episode to continue in this show. */
export function ContinueListeningUpNext({isShown, episodeFoundCallback, hasSeasons, seriesID, opacity, zIndex}: ContinueListeningUpNextProps) {
  const {episode, percentageCompleted, loading} = useSeriesContinueListening({seriesID})
  const fadeStyle = useAnimatedStyle(() => ({opacity: opacity.value}))
  const hasEpisode = Boolean(episode)

  useEffect(() => {
    if (!loading && seriesID) episodeFoundCallback(hasEpisode)
  }, [loading, seriesID, hasEpisode, episodeFoundCallback])

  if (!isShown || (!loading && !episode)) return null
  return (
    <View style={[styles.frame, {zIndex}]}>
      <Animated.View style={fadeStyle}>
        {episode ? <Card episode={episode} percentageCompleted={percentageCompleted} shortLabels={hasSeasons} /> : <Placeholder />}
      </Animated.View>
    </View>
  )
}

function Card({episode, percentageCompleted, shortLabels}: {episode: Episode; percentageCompleted: number; shortLabels: boolean}) {
  const dispatch = useAppDispatch()
  const isEntitled = useIsEntitled()
  const {isWaiting, waitFor} = useWaiting()
  const isPlaying = useAppSelector(state => isEpisodePlaying(state, episode.id))
  const curatedMixId = useAppSelector(({listeningHistory}) => listeningHistory.curatedMixStorage[episode.id]?.id)

  const heading = isPlaying ? 'Currently Listening' : 'Continue Listening'
  const title = decode(episode.title)
  const subtitle = getEpisodeMetadata({episode, isPlusUser: isEntitled, shortLabels})
  const timeLeft = getTimeLeft({episode, percentageCompleted, isEntitled})
  const timeLeftText = (isLong: boolean) => (timeLeft ? `${getDurationDisplay(timeLeft, isLong)?.trim()} left` : '')

  const open = () =>
    void waitFor(
      dispatch(
        navigateToPlayerWithEpisodeId({
          episodeID: episode.id,
          includeQueryID: false,
          isCuratedMix: Boolean(curatedMixId),
          curatedMixId,
        }),
      ),
    )
  return (
    <View>
      <TouchableOpacity
        onPress={open}
        style={styles.box}
        accessible={!isAutomation}
        accessibilityLabel={[heading, title, subtitle, timeLeftText(true)].filter(Boolean).join(', ')}
        accessibilityRole={AccessibilityRole.BUTTON}
        accessibilityHint="will play this episode"
        testID="continue-listening-card"
      >
        <View style={styles.texts} {...importance(ImportantForAccessibility.IF_NO_AUTOMATION_THEN_NO_HIDE_DESCENDANTS)}>
          <View style={styles.heading}>
            <Text textStyle="heading14regular" maxFontSizeMultiplier={1.25}>
              {heading}
            </Text>
            {isPlaying && <Image local source={playingAnimation} style={styles.animation} testID="playing-gif" />}
          </View>
          <Text textStyle="card16" numberOfLines={1} testID="continue-listening-card-title">
            {title}
          </Text>
          <DotSeparatedText
            elementOne={subtitle}
            elementOneTestID="continue-listening-card-metadata"
            elementTwo={timeLeftText(false)}
            elementTwoTestID="continue-listening-card-time-left"
          />
        </View>
      </TouchableOpacity>
      {/* Not pressable itself, as the whole card is the button. */}
      <View style={styles.button} {...importance(ImportantForAccessibility.IF_NO_AUTOMATION_THEN_NO_HIDE_DESCENDANTS)}>
        <PlayPauseButton disabled isPlaying={isPlaying} isWaiting={isWaiting} containerStyle={styles.icon} testIdPrefix="continue-listening-card-" />
      </View>
    </View>
  )
}

const Placeholder = () => (
  <View style={[styles.box, styles.placeholder]}>
    <View style={[styles.bar, styles.headingBar]} />
    <View style={[styles.bar, styles.titleBar]} />
    <View style={[styles.bar, styles.lastBar]} />
  </View>
)

const styles = StyleSheet.create({
  // Minimum heights, as large text needs more.
  frame: {minHeight: 110, backgroundColor: colors.Holly},
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 94,
    marginVertical: 8,
    paddingVertical: 6,
    marginHorizontal: 20,
    paddingHorizontal: 12,
    borderWidth: 1,
    borderColor: colors.Divider,
    borderRadius: 4,
  },
  texts: {flex: 1, marginRight: 40},
  heading: {flexDirection: 'row', alignItems: 'center', marginBottom: 8},
  animation: {width: 20, height: 20, marginLeft: 4},
  button: {pointerEvents: 'none', position: 'absolute', top: 0, bottom: 0, right: 33, width: 32, justifyContent: 'center'},
  icon: {width: 32, height: 32},
  placeholder: {flexDirection: 'column', alignItems: 'flex-start', justifyContent: 'center', backgroundColor: colors.CloudyBlue20, borderWidth: 0},
  bar: {borderRadius: 4, backgroundColor: colors.CloudyBlue},
  headingBar: {width: 123, height: 16, marginBottom: 16},
  titleBar: {width: 175, height: 16},
  lastBar: {width: 123, height: 14, marginTop: 4},
})

/*
 * Chooses one of four displays for an episode and renders it in a single line. The order of the
 * checks decides: playing comes before played, so a finished episode that is played again shows as
 * playing, and the plain duration appears only if nothing else applies. The remaining props are
 * accessibility settings, which go to the outer view unchanged.
 */
import {StyleSheet, View, type ViewProps} from 'react-native'
import playingAnimation from '#/assets/gifs/Playing.gif'
import {getMinutesRemaining} from '#/data/content/displayTexts'
import {isEpisodeComplete as isComplete} from '#/data/content/progress'
import {Checkmark} from '#/design/icons/app/Checkmark'
import {Image} from '#/design/primitives/Image'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'

type ProgressDisplayProps = Pick<ViewProps, 'accessibilityElementsHidden' | 'importantForAccessibility' | 'aria-hidden'> & {
  /** 0 to 100. */
  percentageCompleted?: number
  /**
   * Forces the played display. When it is false or missing, the percentage can still count as
   * complete, by the imported check of the same name.
   */
  isEpisodeComplete?: boolean
  /** In seconds. */
  duration?: number | null
  /**
   * Shown only for an episode that is not started; null shows nothing.
   */
  durationDisplay?: string | null
  isPlaying?: boolean
}

/** The user's progress in an episode: playing, played, partly played, or not started. */
export const ProgressDisplay = ({percentageCompleted = 0, isEpisodeComplete, duration, durationDisplay, isPlaying, ...accessibility}: ProgressDisplayProps) => (
  <View style={styles.group} {...accessibility}>
    {isPlaying ? (
      <Playing />
    ) : isEpisodeComplete || isComplete({percentageCompleted}) ? (
      <Played />
    ) : percentageCompleted > 0 ? (
      <PartlyPlayed percentageCompleted={percentageCompleted} duration={duration ?? 0} />
    ) : (
      durationDisplay && (
        <Text textStyle="body14Muted" testID="episode-duration">
          {durationDisplay}
        </Text>
      )
    )}
  </View>
)

const Playing = () => (
  <>
    <Text style={styles.playing} testID="episode-status">
      Playing
    </Text>
    <Image local source={playingAnimation} style={styles.animation} testID="playing-gif" />
  </>
)

/**
 * The multiplier of 1 keeps this text from growing with the system font size.
 */
const Played = () => (
  <>
    <Text textStyle="linkProviderSubText" maxFontSizeMultiplier={1} testID="episode-status">
      Played
    </Text>
    <Checkmark style={styles.checkmark} />
  </>
)

/**
 * The same percentage sets the bar and the text. At 25 with a duration of 2400 seconds, the fill
 * is 20 of the track's 80 wide, and the position is 0.25 * 2400 = 600, which leaves 1800 seconds
 * to be given in minutes. A missing duration arrives here as 0.
 */
const PartlyPlayed = ({percentageCompleted, duration}: {percentageCompleted: number; duration: number}) => (
  <>
    <View style={styles.track} testID="progress-bar">
      <View style={[styles.played, {width: `${percentageCompleted}%`}]} />
    </View>
    <Text style={styles.minutesLeft} testID="episode-status">
      {`${getMinutesRemaining({position: (percentageCompleted / 100) * duration, duration})}m left`}
    </Text>
  </>
)

/**
 * The track hides its overflow so that the square-ended fill follows the rounded corners.
 */
const styles = StyleSheet.create({
  group: {flexDirection: 'row', alignItems: 'center', marginLeft: 8},
  playing: {color: colors.CloudyBlue},
  animation: {width: 20, height: 20, marginLeft: 4},
  checkmark: {marginLeft: 4, top: 1},
  track: {width: 80, height: 3, borderRadius: 2, overflow: 'hidden', backgroundColor: colors.LightGrey},
  played: {height: '100%', backgroundColor: colors.ProgressBar},
  minutesLeft: {marginLeft: 8},
})

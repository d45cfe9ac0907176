import {useState} from 'react'
import {Pressable, StyleSheet, TouchableOpacity, View, type ViewProps} from 'react-native'
import {useFontScale} from '#/core/hooks/useFontScale'
import type {ImageSource} from '#/data/content/artwork'
import {asOneElement} from '#/design/accessibility/oneElement'
import {AccessibilityRole, ImportantForAccessibility, importance} from '#/design/accessibility/vocabulary'
import {ButtonFilled} from '#/design/ButtonFilled'
import {Image} from '#/design/primitives/Image'
import {Loader} from '#/design/primitives/Loader'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {GradientTopDown} from '#/design/widgets/GradientTopDown'
import {HeroPlayPauseCountdown} from './HeroPlayPauseCountdown'
import {GRADIENT_BAR_HEIGHT, getCardMeasurements, getSolidColorBarHeight} from './measurements'
import {TrailerOverlay} from './TrailerOverlay'
import {AUTOPLAY_AFTER_MS, type TrailerControls} from './useTrailer'
import {VideoPlayer} from './VideoPlayer'

type HeroViewerProps = {
  heroImage: ImageSource
  /** Shows a spinner instead of the artwork. */
  isLoading: boolean
  isActive: boolean
  /** Shows a spinner in the button, while its press is being handled. */
  isWaiting: boolean
  isNew: boolean
  header: string
  marketingTag?: string
  ctaLabel?: string
  accessibilityLabel: string
  onCtaPress?: () => void
  trailer: TrailerControls
  testID: string
}

const hidden = importance(ImportantForAccessibility.IF_NO_AUTOMATION_THEN_NO_HIDE_DESCENDANTS)

/** The view of a hero card: artwork or trailer, and a button or text that opens it. */
export function HeroViewer({heroImage, isLoading, isNew, accessibilityLabel, trailer, testID, ...card}: HeroViewerProps) {
  const side = getCardMeasurements(isNew).innerCardWidth
  const barHeight = getSolidColorBarHeight(isNew, useFontScale())
  const square = {width: side, height: side}
  const {uri, isShown, isPlaying, isAutoplay} = trailer
  const [hasPicture, setHasPicture] = useState(false)
  if (hasPicture && !isShown) setHasPicture(false)
  const Entry = isNew ? TextEntry : ButtonEntry
  return (
    <View style={[styles.card, {width: side, height: side + barHeight}]} accessible={false} testID={testID}>
      <View style={square}>
        {uri && isShown && (
          <Pressable
            onPress={trailer.playPause}
            accessibilityRole={AccessibilityRole.BUTTON}
            accessibilityLabel="Play/Pause Trailer"
            {...asOneElement({onActivate: trailer.playPause, ...getTrailerActions(trailer)})}
          >
            <VideoPlayer
              source={{uri}}
              videoPaused={!isPlaying}
              muted={trailer.isMuted}
              isAutoplayed={trailer.isAutoplayed}
              onPicture={() => setHasPicture(true)}
              renderFallback={trailer.stop}
              style={square}
              {...hidden}
            />
          </Pressable>
        )}
        {isLoading ? (
          <View style={square} accessible accessibilityLabel={accessibilityLabel} {...hidden}>
            <Loader containerStyle={styles.loader} />
          </View>
        ) : (
          // Covers the video until its first frame. Stays mounted, so that it is back as soon as the video ends.
          <View style={[styles.artwork, hasPicture && styles.behind]} {...hidden}>
            <Image source={heroImage} style={square} />
            {isShown && !trailer.isAutoplayed && <Loader containerStyle={styles.waiting} />}
          </View>
        )}
      </View>
      <Entry {...card} barHeight={barHeight} isLoading={isLoading} accessibilityLabel={accessibilityLabel} trailer={trailer} testID={testID} />
      {isAutoplay && <TrailerOverlay trailer={trailer} side={side} onCtaPress={card.onCtaPress} />}
      {uri && !(isAutoplay && isShown) && (
        <HeroPlayPauseCountdown videoPlaying={isPlaying} onPlayPause={trailer.playPause} autoplayAt={trailer.autoplayAt} autoplayTimeout={AUTOPLAY_AFTER_MS} />
      )}
    </View>
  )
}

type EntryProps = Omit<HeroViewerProps, 'heroImage' | 'isNew'> & {barHeight: number}

const getTrailerMark = ({isShown, isPlaying}: TrailerControls) => (isShown ? `-video-${isPlaying ? 'playing' : 'paused'}` : '')

/** Actions for screen readers on phones, because the buttons over the video are hidden most of the time. */
const getTrailerActions = ({isMuted, mute, stop}: TrailerControls): ViewProps => ({
  accessibilityActions: [
    {name: 'sound', label: isMuted ? 'Unmute Trailer' : 'Mute Trailer'},
    {name: 'close', label: 'Close Trailer'},
  ],
  onAccessibilityAction: ({nativeEvent}) => (nativeEvent.actionName === 'close' ? stop() : mute()),
})

/** New layout: the text below the artwork is touchable. */
const TextEntry = ({isLoading, isActive, header, marketingTag, ctaLabel, accessibilityLabel, onCtaPress, trailer}: EntryProps) =>
  isLoading ? null : (
    <TouchableOpacity
      style={styles.texts}
      onPress={() => isActive && !trailer.isShown && onCtaPress?.()}
      accessibilityRole={AccessibilityRole.BUTTON}
      accessibilityLabel={accessibilityLabel}
      accessibilityHint={ctaLabel}
    >
      <Text textStyle="heading12" numberOfLines={1}>
        {marketingTag}
      </Text>
      <Text textStyle="heading20" numberOfLines={2}>
        {header}
      </Text>
    </TouchableOpacity>
  )

/** Old layout: the artwork fades into the background, with a button over it. The artwork of the active card is touchable too. */
const ButtonEntry = ({barHeight, isLoading, isActive, isWaiting, ctaLabel = 'Loading...', accessibilityLabel, onCtaPress, trailer, testID}: EntryProps) => (
  <>
    {!isLoading && <View style={[styles.bar, {height: barHeight}]} />}
    <View style={styles.gradient}>
      <GradientTopDown colorTop={colors.PrimaryBackground} colorBottom={colors.PrimaryBackground} opacityTop={0} />
    </View>
    {!isLoading && (
      <Pressable
        style={StyleSheet.absoluteFill}
        onPress={() => isActive && !trailer.isShown && onCtaPress?.()}
        pressRetentionOffset={{top: 20, bottom: 30, left: 18, right: 18}}
        accessible={false}
        tabIndex={-1}
      />
    )}
    {!isLoading && (
      <View style={styles.buttonPlace} pointerEvents="box-none">
        <ButtonFilled
          title={ctaLabel}
          onPress={onCtaPress}
          isProcessing={isWaiting}
          style={styles.button}
          textStyle={styles.buttonText}
          accessible
          accessibilityLabel={accessibilityLabel}
          accessibilityHint={ctaLabel}
          testID={`${testID}${getTrailerMark(trailer)}-cta`}
        />
      </View>
    )}
  </>
)

const styles = StyleSheet.create({
  card: {borderRadius: 4, overflow: 'hidden'},
  artwork: {position: 'absolute', pointerEvents: 'none'},
  behind: {display: 'none'},
  loader: {backgroundColor: colors.Transparent},
  waiting: {position: 'absolute', backgroundColor: colors.Transparent},
  texts: {flex: 1, justifyContent: 'center', paddingHorizontal: 4},
  bar: {position: 'absolute', left: 0, right: 0, bottom: 0, backgroundColor: colors.Black},
  // Slightly wider than the card, whose width may not be a whole number of pixels.
  gradient: {position: 'absolute', left: -1, right: -1, bottom: 0, height: GRADIENT_BAR_HEIGHT, pointerEvents: 'none'},
  buttonPlace: {position: 'absolute', left: 18, right: 18, bottom: 18, alignItems: 'center'},
  // Grows with a label of several lines.
  button: {minWidth: 222, maxWidth: '100%', height: 'auto', minHeight: 33, backgroundColor: colors.Transparent, borderWidth: 1, borderColor: colors.White},
  buttonText: {color: colors.White},
})

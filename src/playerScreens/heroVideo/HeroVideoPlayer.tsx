/*
 * Lays out the screen for one promoted video: header, picture, metadata, seek bar and controls.
 * Playback state comes from useHeroVideo, whose events are handed to VideoView and whose playPause
 * and seek serve the buttons. This component itself keeps only the overlay and full-screen flags.
 * Full screen takes two paths: Android stretches the video box over the window and turns the
 * phone, while elsewhere the native player is presented through the view ref.
 */
import {useEffect, useEffectEvent, useMemo, useState} from 'react'
import {Pressable, ScrollView, StatusBar, StyleSheet, TouchableOpacity, useWindowDimensions, View} from 'react-native'
import loadingRing from '#/assets/gifs/loading-ring.gif'
import {calculateBottomRightOffsets} from '#/data/content/media'
import {SCREEN_HERO_VIDEO_PLAYER, type ScreenProps} from '#/data/screens'
import {useAppSelector} from '#/data/store/hooks'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {ToolbarExit} from '#/design/icons/app/Exit'
import {FastForward} from '#/design/icons/player/FastForward'
import {FullScreen} from '#/design/icons/player/FullScreen'
import {Pause} from '#/design/icons/player/Pause'
import {Play} from '#/design/icons/player/Play'
import {Rewind} from '#/design/icons/player/Rewind'
import {Image} from '#/design/primitives/Image'
import {TouchableIcon} from '#/design/primitives/TouchableIcon'
import {colors} from '#/design/tokens/colors'
import {GradientTopDown} from '#/design/widgets/GradientTopDown'
import {HeaderIcons} from '#/design/widgets/HeaderIcons'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {phone} from '#/platform/phone/phone'
import {SKIP_SECONDS} from '#/platform/player/timeSteps'
import {VideoView} from '#/platform/player/VideoView'
import {HeroSeekBar} from './HeroSeekBar'
import {HeroVideoMetadata, parseVideoMetadata} from './HeroVideoMetadata'
import {useHeroVideo} from './useHeroVideo'

/**
 * Upper limit for the height of the video box outside full screen.
 */
const VIDEO_HEIGHT = 374
/** Space below the video for text and controls. On a small phone the video loses its black bars to keep them visible. */
const SPACE_BELOW = 390
const ASPECT_RATIO = 16 / 9
/**
 * Progress events set state in useHeroVideo and so re-render this whole screen; a shorter interval
 * means more renders.
 */
const PROGRESS_MS = 1000
const FULLSCREEN_ICON = 32

/** Plays a promoted video that is not an episode. */
export function HeroVideoPlayer({route: {params}}: ScreenProps<typeof SCREEN_HERO_VIDEO_PLAYER>) {
  useCurrentScreen(SCREEN_HERO_VIDEO_PLAYER)
  const {goBack} = useBrimolaNavigation()
  const {width, height} = useWindowDimensions()
  // Taken from the store's current screen, so it turns false when another screen is opened on top,
  // even though this one stays mounted.
  const isInFront = useAppSelector(state => state.screen.currentScreen === SCREEN_HERO_VIDEO_PLAYER)
  const video = useHeroVideo({isInFront})
  const {isPlaying, isLoading, naturalSize, position} = video
  // Parsed again only when the metadata string changes, not on every progress update.
  const metadata = useMemo(() => parseVideoMetadata(params?.metadata), [params?.metadata])
  const source = {uri: params?.url ?? '', title: metadata.title, subtitle: metadata.seriesName}
  const [isOverlayShown, setIsOverlayShown] = useState(false)
  const [isFullscreen, setIsFullscreen] = useState(false)
  // iOS has a native full-screen player.
  const fillsWindow = isFullscreen && phone.os === 'android'
  // The box gives up height on short windows but never goes below 16:9. At 360 x 640 the space
  // left is 640 - 390 = 250, more than 360 / (16 / 9) = 202.5, so the height is 250. At 320 x 568
  // only 178 is left, so the ratio wins with 180. At 360 x 800 the 410 left is capped to 374.
  const box = {width, height: fillsWindow ? height : Math.min(VIDEO_HEIGHT, Math.max(height - SPACE_BELOW, width / ASPECT_RATIO))}

  // The overlay is hidden first, so that its button does not linger over the picture after the
  // switch. Inside this function isFullscreen still holds the old value, also after the setter, so
  // true means that full screen is being left.
  const toggleFullscreen = () => {
    setIsOverlayShown(false)
    setIsFullscreen(!isFullscreen)
    if (phone.os === 'android') phone.lockOrientation(isFullscreen ? 'portrait' : 'landscape')
    else if (isFullscreen) video.view.current?.dismissFullscreen()
    else video.view.current?.presentFullscreen()
  }

  // A link may open another screen over this one, which must be in portrait.
  const leaveFullscreen = useEffectEvent(() => {
    // As an effect event this reads the latest isFullscreen, although the effects below do not
    // list it as a dependency. The check makes the call harmless when the video is not in full
    // screen.
    if (isFullscreen) toggleFullscreen()
    // The result is meant for the back handler below; the clean-up on a screen change discards it
    // with void.
    return true
  })
  // The work is done in the clean-up, which runs when isInFront turns from true to false, and also
  // on unmount. Nothing happens when the screen comes to the front.
  useEffect(() => (isInFront ? () => void leaveFullscreen() : undefined), [isInFront])
  // Android's back button leaves full screen first.
  useEffect(() => (fillsWindow ? phone.onBack(() => leaveFullscreen()) : undefined), [fillsWindow])

  // The offsets depend on both the video's own size and the box, since a video of another shape
  // does not fill the box. Before loading the size is 0 x 0, which is why the button below is
  // shown only once the height is above 0.
  const corner = calculateBottomRightOffsets({
    videoWidth: naturalSize.width,
    videoHeight: naturalSize.height,
    boxWidth: box.width,
    boxHeight: box.height,
    iconWidth: FULLSCREEN_ICON,
    iconHeight: FULLSCREEN_ICON,
  })
  const exit = {IconComponent: ToolbarExit, accessibilityLabel: 'Dismiss Video Player', onPress: goBack}
  // The icon and label name what a press will do, not the current state.
  const PlayPause = isPlaying ? Pause : Play
  const playPauseLabel = isPlaying ? 'Pauses Video' : 'Plays Video'

  // The video box keeps its place among the children in both modes, because a hidden header still
  // leaves its slot as false. React therefore keeps the same VideoView when full screen is
  // toggled; only a new attempt key remounts it. The Pressable lies over the picture and takes the
  // taps, and the overlay comes after it so that its button is on top. Skip buttons and overlay
  // taps do nothing while loading.
  return (
    <View style={styles.page}>
      <GradientTopDown colorTop={colors.Black} colorBottom={colors.PrimaryBackground} style={StyleSheet.absoluteFill} />
      <StatusBar barStyle="light-content" hidden={isFullscreen} />
      <ScrollView scrollEnabled={!isFullscreen} style={isFullscreen && styles.dark} contentContainerStyle={!fillsWindow && styles.content}>
        {!fillsWindow && <HeaderIcons leftIcons={[exit]} />}
        <View style={[styles.dark, box]}>
          <VideoView
            key={video.attempt}
            ref={video.view}
            source={source}
            paused={!isPlaying}
            progressInterval={PROGRESS_MS}
            style={StyleSheet.absoluteFill}
            takesCommands={video.takesCommands}
            {...video.events}
            onFullscreenExit={() => setIsFullscreen(false)}
          />
          <Pressable
            style={StyleSheet.absoluteFill}
            onPress={() => !isLoading && setIsOverlayShown(!isOverlayShown)}
            pressRetentionOffset={{top: 20, bottom: 30, left: 18, right: 18}}
            accessibilityLabel="Show or hide the fullscreen button"
            accessibilityRole={AccessibilityRole.BUTTON}
          />
          {isOverlayShown && naturalSize.height > 0 && (
            <View style={[StyleSheet.absoluteFill, styles.overlay]}>
              <TouchableIcon
                IconComponent={FullScreen}
                onPress={toggleFullscreen}
                hitSlop={12}
                containerStyle={[styles.fullscreen, corner]}
                accessible
                accessibilityLabel="Toggle fullscreen"
                accessibilityHint="Toggles video player fullscreen"
                testID="player-full-screen-button"
              />
            </View>
          )}
        </View>
        {!fillsWindow && (
          <>
            <HeroVideoMetadata {...metadata} />
            <HeroSeekBar position={position} duration={video.duration} onSeek={video.seek} />
            <View style={styles.controls}>
              <TouchableIcon
                IconComponent={Rewind}
                onPress={() => !isLoading && video.seek(position - SKIP_SECONDS.back)}
                containerStyle={styles.skip}
                accessible
                accessibilityLabel="Skip back button"
                accessibilityHint={`Skips back ${SKIP_SECONDS.back} seconds`}
                testID="player-skip-back-button"
              />
              {isLoading ? (
                <Image local source={loadingRing} style={styles.play} />
              ) : (
                <TouchableOpacity
                  onPress={video.playPause}
                  style={styles.play}
                  accessibilityRole={AccessibilityRole.BUTTON}
                  accessibilityLabel={playPauseLabel}
                  accessibilityHint={playPauseLabel}
                  testID="player-play-pause-button"
                >
                  <PlayPause />
                </TouchableOpacity>
              )}
              <TouchableIcon
                IconComponent={FastForward}
                onPress={() => !isLoading && video.seek(position + SKIP_SECONDS.forward)}
                containerStyle={styles.skip}
                accessible
                accessibilityLabel="Skip forward button"
                accessibilityHint={`Skips forward ${SKIP_SECONDS.forward} seconds`}
                testID="player-skip-forward-button"
              />
            </View>
          </>
        )}
      </ScrollView>
    </View>
  )
}

/**
 * The overlay uses box-none so that taps beside its button fall through to the Pressable beneath,
 * which hides the overlay again.
 */
const styles = StyleSheet.create({
  page: {flex: 1, backgroundColor: colors.PrimaryBackground},
  dark: {backgroundColor: colors.Black},
  content: {paddingBottom: 32},
  overlay: {backgroundColor: colors.Black40, pointerEvents: 'box-none'},
  fullscreen: {position: 'absolute', width: 24, height: 24},
  controls: {flexDirection: 'row', alignItems: 'center', justifyContent: 'center', marginTop: 16},
  skip: {width: 32, height: 32},
  play: {width: 64, height: 64, marginHorizontal: 32},
})

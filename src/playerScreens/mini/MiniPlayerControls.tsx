/*
 * Shows the current episode in a narrow bar with artwork, title, play button and skip button, and
 * opens the full player when the bar is pressed. Nothing is rendered without an episode. The parts
 * that change often are small components with their own store selectors, so a change in progress
 * or play state re-renders that part and not the whole bar.
 */
import {BlurView} from 'expo-blur'
import {useContext, useMemo} from 'react'
import {Pressable, StyleSheet, View} from 'react-native'
import {BLUR_INTENSITY} from '#/catalogue/blur'
import {deviceInfo} from '#/core/deviceInfo'
import {isAutomation} from '#/core/env'
import {getDownloadedEpisodePath, getEpisodeImage} from '#/data/content/artwork'
import type {PlayerEpisode} from '#/data/content/records'
import {useAppDispatch, useAppSelector, useSelectorRef} from '#/data/store/hooks'
import {getSkipSeconds, isPaused} from '#/data/store/selectors'
import {filledShare} from '#/design/episode/filledShare'
import {PlayPauseButton} from '#/design/episode/PlayPauseButton'
import {ProgressBar} from '#/design/episode/ProgressBar'
import {FastForward} from '#/design/icons/player/FastForward'
import {Image} from '#/design/primitives/Image'
import {TouchableIcon} from '#/design/primitives/TouchableIcon'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {BOTTOMNAV_HEIGHT, MINIPLAYER_HEIGHT} from '#/navigation/layoutHeights'
import {setPlayerVisibility} from '#/navigation/playerVisibility'
import {phone} from '#/platform/phone/phone'
import {MediaAPIContext} from '#/playback/player/contexts'
import {usePlayPause} from '#/playback/player/view/usePlayPause'

/** The mini player above the tab bar. */
export function MiniPlayerControls() {
  const episode = useAppSelector(state => state.audioPlayer.currentEpisode)
  if (!episode) return null
  // On Android the bar positions itself and has a solid background. Elsewhere the blur view holds
  // the position and the bar fills it, half see-through, so that the blur shows.
  if (phone.os === 'android') return <Bar episode={episode} />
  return (
    <BlurView tint="light" intensity={BLUR_INTENSITY} style={[styles.place, styles.blur]}>
      <Bar episode={episode} />
    </BlurView>
  )
}

/**
 * The title has its own onPress because the surrounding Pressable is not accessible. In automation
 * the title is not an accessibility element either. An empty title is shown as three dots, which
 * keeps something there to press.
 */
function Bar({episode}: {episode: PlayerEpisode}) {
  const dispatch = useAppDispatch()
  const open = () => dispatch(setPlayerVisibility(true))
  return (
    <Pressable style={styles.bar} onPress={open} accessible={false} tabIndex={-1}>
      <Artwork episode={episode} />
      {/* The bar itself is hidden from screen readers and keyboards: they open the player here. */}
      <Text
        textStyle="body18regular"
        style={styles.title}
        numberOfLines={1}
        decodeXmlEntities
        maxFontSizeMultiplier={1.25}
        accessible={!isAutomation}
        onPress={open}
        testID="miniplayer-title"
      >
        {episode.title || '...'}
      </Text>
      <PlayPause />
      <Skip />
    </Pressable>
  )
}

function Artwork({episode}: {episode: PlayerEpisode}) {
  // Select only the path, so that other changes to the downloads cause no re-render.
  const storedPath = useAppSelector(({downloads: {downloadedEpisodes}}) =>
    getDownloadedEpisodePath({episodeID: episode.id, downloadedEpisodes, useSmallThumbnail: true}),
  )
  // A downloaded picture is preferred, and its plain path needs the file scheme to serve as a URI.
  // Otherwise an image is chosen at three times the side, so 150 for a side of 50. The memo keeps
  // the same source object until the episode or path changes.
  const source = useMemo(
    () => (storedPath ? {uri: `file://${storedPath}`} : getEpisodeImage({episode, images: episode.images ?? [], width: 3 * ARTWORK_SIDE})),
    [episode, storedPath],
  )
  return (
    <View style={styles.artwork} testID="miniplayer-artwork">
      <Image source={source} style={styles.picture} />
      <Progress />
    </View>
  )
}

/**
 * Placed after the picture in a box that aligns to its end, so the strip runs along the lower edge
 * of the artwork.
 */
function Progress() {
  // Select a rounded value, so that the bar does not re-render every second.
  const percent = useAppSelector(state => filledShare(state.audioPlayer.percentageCompleted))
  return <ProgressBar percent={percent} containerStyle={styles.progress} />
}

function PlayPause() {
  const {isPlaying, loading, onPress} = usePlayPause()
  return <PlayPauseButton isPlaying={isPlaying} loading={loading} onPress={onPress} hitSlop={SLOP} containerStyle={styles.button} testIdPrefix="miniPlayer-" />
}

/**
 * The paused state is read from the ref at the moment of the press. skipForward receives true when
 * the episode is playing then, and false when it is paused.
 */
function Skip() {
  const {skipForward} = useContext(MediaAPIContext)
  const paused = useSelectorRef(isPaused)
  const label = `Skip forward ${useAppSelector(state => getSkipSeconds(state, 'forward'))} seconds`
  return (
    <TouchableIcon
      IconComponent={FastForward}
      iconColor={colors.White}
      containerStyle={[styles.button, styles.skip]}
      onPress={() => skipForward(!paused.current)}
      hitSlop={SLOP}
      accessible
      accessibilityLabel={label}
    />
  )
}

/**
 * These constants stand below the components that use them, which works because they are read only
 * during rendering, after the module has been evaluated.
 */
const ARTWORK_SIDE = deviceInfo.isIphoneXOrAbove ? 50 : 40
const isAndroid = phone.os === 'android'
/** Enlarges the touch area of the buttons, as a press beside them opens the player. */
const SLOP = {top: 16, bottom: 16, left: 10, right: 10}
/**
 * Shared by the blur view and, on Android, the bar itself. The bottom offset equals the height of
 * the navigation below, so the two do not overlap.
 */
const place = {position: 'absolute', left: 0, right: 0, bottom: BOTTOMNAV_HEIGHT, height: MINIPLAYER_HEIGHT} as const

/**
 * The title takes the width left over by the artwork and the buttons, which have fixed sizes. The
 * artwork clips its content so that the picture and progress strip follow the rounded corners.
 */
const styles = StyleSheet.create({
  place,
  blur: {zIndex: 2},
  bar: {
    ...(isAndroid ? place : {height: MINIPLAYER_HEIGHT, width: '100%'}),
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 20,
    backgroundColor: isAndroid ? colors.SecondaryBackground : colors.SecondaryBackground80,
  },
  artwork: {width: ARTWORK_SIDE, height: ARTWORK_SIDE, borderRadius: 2, overflow: 'hidden', justifyContent: 'flex-end'},
  picture: StyleSheet.absoluteFill,
  progress: {height: 4},
  title: {flex: 1, marginHorizontal: 12},
  button: {width: 32, height: 32},
  skip: {marginLeft: 20},
})

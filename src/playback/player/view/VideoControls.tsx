import {type ComponentProps, type ComponentType, useCallback, useEffect, useState} from 'react'
import {Pressable, StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {PlayPauseButton} from '#/design/episode/PlayPauseButton'
import {Exit} from '#/design/icons/app/Exit'
import {FullScreen} from '#/design/icons/player/FullScreen'
import {Subtitle} from '#/design/icons/player/Subtitle'
import {TouchableIcon} from '#/design/primitives/TouchableIcon'
import {colors} from '#/design/tokens/colors'
import {useBottomInset} from '#/design/useBottomInset'
import {timer} from '#/platform/timer/timer'
import {fullScreen, minimize} from '../adapter'
import {LanguageMenu, useHasLanguages} from './LanguageMenu'
import {PlayerControlProgressBar} from './PlayerControlProgressBar'
import {SkipBackButton, SkipForwardButton} from './SkipButtons'
import {usePlayPause} from './usePlayPause'

const HIDE_AFTER_MS = 4000

const LeaveIcon = () => <Exit width={30} height={30} />
const SubtitleIcon = () => <Subtitle width={35} height={32} />
const SmallSubtitleIcon = () => <Subtitle width={25} height={22} />

/** Controls on top of the video, replaced by the language menu while that is open. */
export function VideoControls({isFullscreen}: {isFullscreen: boolean}) {
  const [isChoosing, setIsChoosing] = useState(false)
  const open = useCallback(() => setIsChoosing(true), [])
  const close = useCallback(() => setIsChoosing(false), [])
  if (isChoosing) return <LanguageMenu onClose={close} />
  return isFullscreen ? <FullscreenControls onLanguages={open} /> : <InlineControls onLanguages={open} />
}

const Control = (icon: ComponentProps<typeof TouchableIcon>) => <TouchableIcon containerStyle={styles.icon} accessible {...icon} />

const InlineControls = ({onLanguages}: {onLanguages: () => void}) => (
  <View style={styles.corner} pointerEvents="box-none">
    <LanguageButton icon={SmallSubtitleIcon} onPress={onLanguages} />
    <Control IconComponent={FullScreen} onPress={fullScreen} accessibilityLabel="Full screen" testID="player-full-screen-button" />
  </View>
)

/** A press on the video toggles the controls. During playback they hide after a timeout, but not while the user drags the progress bar. */
function FullscreenControls({onLanguages}: {onLanguages: () => void}) {
  const {isPlaying, loading, onPress} = usePlayPause()
  const {left, right} = useSafeAreaInsets()
  const bottom = useBottomInset()
  const [areShown, setAreShown] = useState(true)
  const [isScrubbing, setIsScrubbing] = useState(false)
  useEffect(() => {
    if (!areShown || !isPlaying || isScrubbing) return
    const hide = timer.setTimeout(() => setAreShown(false), HIDE_AFTER_MS)
    return () => timer.clearTimeout(hide)
  }, [areShown, isPlaying, isScrubbing])

  const padding = {paddingBottom: bottom, paddingLeft: left, paddingRight: right}
  return (
    <Pressable
      style={[StyleSheet.absoluteFill, padding, areShown && styles.dimmed]}
      onPress={() => setAreShown(!areShown)}
      // While the controls are hidden, this is the only element for screen readers and keyboards.
      accessible={!areShown}
      tabIndex={areShown ? -1 : 0}
      accessibilityRole={areShown ? undefined : AccessibilityRole.BUTTON}
      accessibilityLabel={areShown ? undefined : 'Show controls'}
    >
      {areShown && (
        <>
          <View style={styles.top}>
            <Control IconComponent={LeaveIcon} onPress={minimize} accessibilityLabel="Leave full screen" testID="player-full-screen-button" />
            <LanguageButton icon={SubtitleIcon} onPress={onLanguages} />
          </View>
          <View style={styles.centre}>
            <SkipBackButton />
            <PlayPauseButton isPlaying={isPlaying} loading={loading} onPress={onPress} containerStyle={styles.play} testIdPrefix="player-" />
            <SkipForwardButton />
          </View>
          <PlayerControlProgressBar forVideo progressBarStyle={styles.progress} onScrub={setIsScrubbing} />
        </>
      )}
    </Pressable>
  )
}

function LanguageButton({icon, onPress}: {icon: ComponentType; onPress: () => void}) {
  if (!useHasLanguages()) return null
  return <Control IconComponent={icon} onPress={onPress} accessibilityLabel="Audio and subtitles" testID="player-subtitle-button" />
}

const styles = StyleSheet.create({
  corner: {position: 'absolute', right: 0, bottom: 0, flexDirection: 'row'},
  icon: {width: 44, height: 44, justifyContent: 'center'},
  dimmed: {backgroundColor: colors.Black40},
  top: {flexDirection: 'row', justifyContent: 'space-between'},
  centre: {flex: 1, flexDirection: 'row', alignItems: 'center', alignSelf: 'center', width: '60%'},
  play: {width: 64, height: 64},
  progress: {width: '90%', alignSelf: 'center', marginBottom: 16},
})

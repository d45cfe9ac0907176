import {useEffect, useState} from 'react'
import {Pressable, StyleSheet, View} from 'react-native'
import {PlayPauseButton} from '#/design/episode/PlayPauseButton'
import {Exit} from '#/design/icons/app/Exit'
import {FullScreen} from '#/design/icons/player/FullScreen'
import {TouchableIcon} from '#/design/primitives/TouchableIcon'
import {colors} from '#/design/tokens/colors'
import {fullScreen, minimize} from '../adapter'
import {PlayerControlProgressBar} from './PlayerControlProgressBar'
import {SkipBackButton, SkipForwardButton} from './SkipButtons'
import {usePlayPause} from './usePlayPause'

const SHOWN_MS = 4000

const LeaveIcon = () => <Exit width={30} height={30} />

/** Over the picture. On the full screen a press on the picture shows and hides them, and playback hides them after a while. */
export function VideoControls({isFullscreen}: {isFullscreen: boolean}) {
  if (isFullscreen) return <FullscreenControls />
  return (
    <View style={styles.corner} pointerEvents="box-none">
      <TouchableIcon
        IconComponent={FullScreen}
        containerStyle={styles.icon}
        onPress={fullScreen}
        accessible
        accessibilityLabel="Full screen"
        testID="player-full-screen-button"
      />
    </View>
  )
}

function FullscreenControls() {
  const {isPlaying, loading, onPress} = usePlayPause()
  const [areShown, show] = useState(true)
  useEffect(() => {
    if (!areShown || !isPlaying) return
    const hide = setTimeout(() => show(false), SHOWN_MS)
    return () => clearTimeout(hide)
  }, [areShown, isPlaying])

  return (
    <Pressable style={[StyleSheet.absoluteFill, areShown && styles.dimmed]} onPress={() => show(!areShown)} accessible={false}>
      {areShown && (
        <>
          <TouchableIcon
            IconComponent={LeaveIcon}
            containerStyle={styles.icon}
            onPress={minimize}
            accessible
            accessibilityLabel="Leave full screen"
            testID="player-full-screen-button"
          />
          <View style={styles.centre}>
            <SkipBackButton />
            <PlayPauseButton isPlaying={isPlaying} loading={loading} onPress={onPress} containerStyle={styles.play} testIdPrefix="player-" />
            <SkipForwardButton />
          </View>
          <PlayerControlProgressBar forVideo progressBarStyle={styles.progress} />
        </>
      )}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  corner: {position: 'absolute', right: 0, bottom: 0},
  icon: {width: 44, height: 44, justifyContent: 'center'},
  dimmed: {backgroundColor: colors.Black40},
  centre: {flex: 1, flexDirection: 'row', alignItems: 'center', alignSelf: 'center', width: '60%'},
  play: {width: 64, height: 64},
  progress: {width: '90%', alignSelf: 'center', marginBottom: 16},
})

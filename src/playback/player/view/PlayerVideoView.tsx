import {memo} from 'react'
import {StyleSheet, View} from 'react-native'
import {PLAYER_Z_INDICIES} from '#/core/names/zIndex'
import {useAppSelector} from '#/data/store/hooks'
import {colors} from '#/design/tokens/colors'
import {phone} from '#/platform/phone/phone'
import type {PlayerClient} from '#/platform/player/contract'
import {PlayerSurface} from '#/platform/player/PlayerSurface'
import {VideoControls} from './VideoControls'

type PlayerVideoViewProps = {player: PlayerClient | null; onPlayerReady: (player: PlayerClient) => void}

/** The video with our own controls on top, inline in the player or in full screen. */
export const PlayerVideoView = memo(function PlayerVideoView({player, onPlayerReady}: PlayerVideoViewProps) {
  const mode = useAppSelector(state => state.audioPlayer.presentationMode)
  const paused = useAppSelector(state => state.audioPlayer.paused)
  const isFullscreen = mode === 'fullscreen'
  const isSmallWindow = mode === 'picture-in-picture' && phone.os === 'android'

  return (
    <View
      style={[styles.frame, isSmallWindow ? styles.smallWindow : styles.filled]}
      testID={`player-view-${isFullscreen ? 'fullscreen' : 'portrait'}-video-${paused ? 'paused' : 'playing'}`}
    >
      <PlayerSurface onPlayerReady={onPlayerReady} style={StyleSheet.absoluteFill}>
        {player && !isSmallWindow && <VideoControls isFullscreen={isFullscreen} />}
      </PlayerSurface>
    </View>
  )
})

const styles = StyleSheet.create({
  frame: {position: 'absolute', top: 0, width: '100%', zIndex: PLAYER_Z_INDICIES.PLAYER, backgroundColor: colors.Black},
  filled: {height: '100%'},
  smallWindow: {aspectRatio: 16 / 9},
})

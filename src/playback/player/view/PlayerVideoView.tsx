import {useMemo} from 'react'
import {StyleSheet, useWindowDimensions, View} from 'react-native'
import {memo} from '#/core/memo'
import {PLAYER_Z_INDICIES} from '#/core/names/zIndex'
import {useAppSelector} from '#/data/store/hooks'
import {colors} from '#/design/tokens/colors'
import {phone} from '#/platform/phone/phone'
import type {PlayerClient} from '#/platform/player/contract'
import {PlayerSurface} from '#/platform/player/PlayerSurface'
import {getPlayerLandscapeHeight, getPlayerPortraitHeight} from '../calculations'
import {VideoControls} from './VideoControls'

type PlayerVideoViewProps = {player: PlayerClient | null; onPlayerReady: (player: PlayerClient) => void}

/** The player's picture, as large as its presentation asks for, with our own controls over it. */
export const PlayerVideoView = memo(function PlayerVideoView({player, onPlayerReady}: PlayerVideoViewProps) {
  const mode = useAppSelector(state => state.audioPlayer.presentationMode)
  const paused = useAppSelector(state => state.audioPlayer.paused)
  const {height: windowHeight} = useWindowDimensions()
  const isFullscreen = mode === 'fullscreen'
  const isSmallWindow = mode === 'picture-in-picture' && phone.os === 'android'

  const size = useMemo(() => {
    if (isSmallWindow || windowHeight === 0) return styles.smallWindow
    return {height: isFullscreen ? getPlayerLandscapeHeight() : getPlayerPortraitHeight()}
  }, [isFullscreen, isSmallWindow, windowHeight])

  return (
    <View
      style={[styles.frame, size, isFullscreen && styles.dark]}
      testID={`player-view-${isFullscreen ? 'fullscreen' : 'portrait'}-video-${paused ? 'paused' : 'playing'}`}
    >
      <PlayerSurface onPlayerReady={onPlayerReady} style={size}>
        {player && <VideoControls isFullscreen={isFullscreen} />}
      </PlayerSurface>
    </View>
  )
})

const styles = StyleSheet.create({
  frame: {position: 'absolute', top: 0, width: '99%', zIndex: PLAYER_Z_INDICIES.PLAYER},
  dark: {width: '100%', backgroundColor: colors.Black},
  smallWindow: {width: '100%', aspectRatio: 16 / 9},
})

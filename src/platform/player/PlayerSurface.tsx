import {VideoView} from 'expo-video'
import {useEffect, useEffectEvent, useSyncExternalStore} from 'react'
import {StyleSheet, View} from 'react-native'
import type {PlayerSurfaceProps} from './contract'
import {episodePlayer} from './episodePlayer'
import {client} from './playerControl'
import {change, leaving, minimize, showIn} from './presentation'

export function PlayerSurface({onPlayerReady, style, children}: PlayerSurfaceProps) {
  const mayLeaveWithVideo = useSyncExternalStore(leaving.subscribe, leaving.isAllowed)
  const reportReady = useEffectEvent(onPlayerReady)
  useEffect(() => {
    reportReady(client)
    return minimize // Android may recreate all screens while the video fills the window
  }, [])
  return (
    <View style={style}>
      <VideoView
        ref={showIn}
        player={episodePlayer()}
        nativeControls={false}
        contentFit="contain"
        allowsPictureInPicture
        startsPictureInPictureAutomatically={mayLeaveWithVideo}
        onPictureInPictureStart={() => change('picture-in-picture')}
        onPictureInPictureStop={() => change('inline')}
        style={StyleSheet.absoluteFill}
      />
      {children}
    </View>
  )
}

import {useEventListener} from 'expo'
import {VideoView as KitView, useVideoPlayer, type VideoPlayerStatus} from 'expo-video'
import {type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {Image} from '../images/Image'
import type {VideoViewHandle, VideoViewProps} from './contract'
import {announceFilm} from './films'

const FIT = {contain: 'contain', cover: 'cover', stretch: 'fill'} as const
const gone = () => undefined // the view has just left the screen
const RESUMED_MS = 300 // the system pauses a film that leaves the full screen, and the kit then plays it on

export function VideoView({ref, source, paused = false, muted = false, resizeMode = 'contain', poster, progressInterval = 250, ...props}: Props) {
  const {onLoadStart, onLoad, onProgress, onEnd, onError, onFullscreenExit, ...viewProps} = props
  const view = useRef<KitView>(null)
  const [loaded, setLoaded] = useState<string | null>(null)
  const player = useVideoPlayer(source.uri, created => {
    created.audioMixingMode = 'mixWithOthers'
    created.timeUpdateEventInterval = progressInterval / 1000
  })

  const reportLoadStart = useEffectEvent((_uri: string) => onLoadStart?.())
  useEffect(() => reportLoadStart(source.uri), [source.uri])
  const reportStatus = useEffectEvent((status: VideoPlayerStatus) => {
    if (status !== 'readyToPlay' || loaded === source.uri) return
    setLoaded(source.uri)
    onLoad?.({duration: player.duration, naturalSize: player.videoTrack?.size ?? {width: 0, height: 0}})
  })
  useEffect(() => reportStatus(player.status), [player]) // a stored video may be ready before anybody listens
  useEventListener(player, 'statusChange', ({status, error}) => {
    if (error) onError?.({error: {localizedDescription: error.message}})
    reportStatus(status)
  })
  useEventListener(player, 'timeUpdate', ({currentTime}) => player.playing && onProgress?.({currentTime}))
  useEventListener(player, 'playToEnd', () => onEnd?.())

  useEffect(() => {
    player.muted = muted
  }, [player, muted])
  useEffect(() => {
    if (paused) player.pause()
    else player.play()
  }, [player, paused])

  useEffect(() => announceFilm(() => player.pause()), [player])

  const exit = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(exit.current), [])

  useImperativeHandle(
    ref,
    () => ({
      seek(seconds) {
        player.currentTime = seconds
      },
      presentFullscreen: () => void view.current?.enterFullscreen().catch(gone),
      dismissFullscreen: () => void view.current?.exitFullscreen().catch(gone),
    }),
    [player],
  )

  return (
    <View {...viewProps}>
      <KitView
        ref={view}
        player={player}
        nativeControls={false}
        contentFit={FIT[resizeMode]}
        onFullscreenExit={() => {
          exit.current = setTimeout(() => onFullscreenExit?.({isPlaying: player.playing || player.status === 'loading'}), RESUMED_MS)
        }}
        style={StyleSheet.absoluteFill}
      />
      {poster !== undefined && loaded !== source.uri && <Image source={poster} contentFit="cover" style={StyleSheet.absoluteFill} />}
    </View>
  )
}

type Props = VideoViewProps & {ref?: Ref<VideoViewHandle>}

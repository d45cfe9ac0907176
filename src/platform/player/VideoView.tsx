import {useEventListener} from 'expo'
import {VideoView as KitView, useVideoPlayer, type VideoPlayerStatus} from 'expo-video'
import {type Ref, useEffect, useEffectEvent, useImperativeHandle, useLayoutEffect, useRef, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import type {VideoViewHandle, VideoViewProps} from './contract'
import {lendLockScreen} from './episodePlayer'
import {announceFilm} from './films'

const FIT = {contain: 'contain', cover: 'cover', stretch: 'fill'} as const
const gone = () => undefined // the view has just left the screen
const SETTLED_MS = 300 // the system pauses a film that leaves the full screen, and the kit then plays it on

export function VideoView({ref, source, paused = false, muted = false, resizeMode = 'contain', takesCommands = false, ...props}: Props) {
  const {progressInterval = 250, onLoadStart, onLoad, onPicture, onProgress, onEnd, onError, onCommand, onFullscreenExit, ...viewProps} = props
  const view = useRef<KitView>(null)
  const [loaded, setLoaded] = useState<string | null>(null)
  const {uri, title, subtitle} = source
  const player = useVideoPlayer({uri, metadata: {title, artist: subtitle}}, created => {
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

  // The kit releases the player together with the view's other effects: this one ends before them.
  useLayoutEffect(() => {
    if (!takesCommands) return
    // Whoever mixes with others has no place on the lock screen.
    Object.assign(player, {audioMixingMode: 'auto', showNowPlayingNotification: true})
    const giveBack = lendLockScreen()
    return () => {
      Object.assign(player, {audioMixingMode: 'mixWithOthers', showNowPlayingNotification: false})
      giveBack()
    }
  }, [player, takesCommands])

  const settling = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(settling.current), [])
  const reportCommand = useEffectEvent(() => {
    const isPlaying = player.playing || player.status === 'loading'
    if (takesCommands && isPlaying === paused) onCommand?.({isPlaying})
  })
  useEventListener(player, 'playingChange', () => {
    clearTimeout(settling.current)
    settling.current = setTimeout(() => reportCommand(), SETTLED_MS)
  })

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
        onFirstFrameRender={onPicture}
        onFullscreenExit={onFullscreenExit}
        style={StyleSheet.absoluteFill}
      />
    </View>
  )
}

type Props = VideoViewProps & {ref?: Ref<VideoViewHandle>}

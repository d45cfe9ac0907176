import {useEventListener} from 'expo'
import {VideoView as ExpoVideoView, useVideoPlayer, type VideoPlayerStatus} from 'expo-video'
import {type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import type {VideoViewHandle, VideoViewProps} from './contract'
import {lendLockScreen} from './episodePlayer'
import {announceFilm} from './films'

const FIT = {contain: 'contain', cover: 'cover', stretch: 'fill'} as const
const UNKNOWN_SIZE = {width: 16, height: 9} // on iOS, until the video has been ready for a moment
const ignore = () => undefined // the view has just unmounted
const DEBOUNCE_MS = 300 // when the user leaves full screen, the system pauses the video and expo-video resumes it

export function VideoView({ref, source, paused = false, muted = false, resizeMode = 'contain', takesCommands = false, ...props}: Props) {
  const {progressInterval = 250, onLoadStart, onLoad, onResize, onPicture, onProgress, onEnd, onError, onCommand, onFullscreenExit, ...viewProps} = props
  const view = useRef<ExpoVideoView>(null)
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
    onLoad?.({duration: player.duration, naturalSize: player.videoTrack?.size ?? UNKNOWN_SIZE})
  })
  useEffect(() => reportStatus(player.status), [player]) // a stored video may be ready before the event listener is added
  useEventListener(player, 'statusChange', ({status, error}) => {
    if (error) onError?.({error: {localizedDescription: error.message}})
    reportStatus(status)
  })
  useEventListener(player, 'videoTrackChange', ({videoTrack}) => videoTrack?.size && onResize?.(videoTrack.size))
  useEventListener(player, 'timeUpdate', ({currentTime}) => player.playing && onProgress?.({currentTime}))
  const hasEnded = useRef(false)
  const startOver = () => {
    hasEnded.current = false
    player.replay()
  }
  useEventListener(player, 'playToEnd', () => {
    // After the end, "play" on the lock screen of iOS reports the end again.
    if (paused && hasEnded.current) return startOver()
    hasEnded.current = true
    onEnd?.()
  })

  useEffect(() => {
    player.muted = muted
  }, [player, muted])
  useEffect(() => {
    if (paused) return player.pause()
    if (hasEnded.current) player.replay()
    else player.play()
    hasEnded.current = false
  }, [player, paused])

  useEffect(() => announceFilm(() => player.pause()), [player])

  useEffect(() => {
    if (!takesCommands) return
    // A player with `mixWithOthers` can't appear on the lock screen.
    Object.assign(player, {audioMixingMode: 'auto', showNowPlayingNotification: true})
    const restoreLockScreen = lendLockScreen()
    return () => {
      Object.assign(player, {audioMixingMode: 'mixWithOthers', showNowPlayingNotification: false})
      restoreLockScreen()
    }
  }, [player, takesCommands])

  const debounceTimer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(debounceTimer.current), [])
  const reportCommand = useEffectEvent(() => {
    const isPlaying = player.playing || player.status === 'loading'
    if (takesCommands && isPlaying === paused) onCommand?.({isPlaying})
  })
  useEventListener(player, 'playingChange', ({isPlaying}) => {
    // "Play" on the lock screen after the end
    if (isPlaying && paused && hasEnded.current) startOver()
    clearTimeout(debounceTimer.current)
    debounceTimer.current = setTimeout(() => reportCommand(), DEBOUNCE_MS)
  })

  useImperativeHandle(
    ref,
    () => ({
      seek(seconds) {
        player.currentTime = seconds
        hasEnded.current = false
      },
      presentFullscreen: () => void view.current?.enterFullscreen().catch(ignore),
      dismissFullscreen: () => void view.current?.exitFullscreen().catch(ignore),
    }),
    [player],
  )

  return (
    <View {...viewProps}>
      <ExpoVideoView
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

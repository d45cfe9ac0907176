import {type Ref, useCallback, useEffect, useEffectEvent, useImperativeHandle, useRef} from 'react'
import {View} from 'react-native'
import type {VideoViewHandle, VideoViewProps} from './contract'
import {announceFilm} from './films'
import {lendLockScreen} from './lockScreen'
import {openSource, prepareSource} from './source'
import {stepsBetween} from './timeSteps'

const FIT = {contain: 'contain', cover: 'cover', stretch: 'fill'} as const

export function VideoView({ref, source, paused = false, muted = false, resizeMode = 'contain', takesCommands = false, ...props}: Props) {
  const {progressInterval = 250, onLoadStart, onLoad, onPicture, onProgress, onEnd, onError, onCommand, onFullscreenExit, ...viewProps} = props
  const video = useRef<HTMLVideoElement>(null)
  const playedUntil = useRef(0)

  // Rejects if autoplay is blocked before the first user gesture, or if another command interrupts it.
  const play = () => video.current?.play().catch(() => undefined)
  // `paused` may have changed while the video was loading.
  const playWhenOpen = useEffectEvent(() => void (paused || play()))
  const fail = (reason: string) => onError?.({error: {localizedDescription: "We're unable to play this video right now.", reason}})

  const open = useEffectEvent(async (uri: string, isCurrent: () => boolean) => {
    onLoadStart?.()
    const prepared = await prepareSource({url: uri, mime: '', headers: {}})
    const element = video.current
    if (!element || !isCurrent()) return
    return openSource(element, prepared, 0, {onOpen: () => playWhenOpen(), onError: fail, onQualities: () => undefined, onQuality: () => undefined})
  })
  const reportFailure = useEffectEvent((error: unknown) => fail(String(error)))
  useEffect(() => {
    let isCurrent = true
    playedUntil.current = 0
    const opening = open(source.uri, () => isCurrent)
    opening.catch(error => isCurrent && reportFailure(error))
    return () => {
      isCurrent = false
      opening.then(
        opened => opened?.close(),
        () => undefined,
      )
    }
  }, [source.uri])

  useEffect(() => {
    if (paused) video.current?.pause()
    else if (video.current?.currentSrc) video.current.play().catch(() => undefined) // see `play`
  }, [paused])

  useEffect(() => announceFilm(() => video.current?.pause()), [])

  const seek = useCallback((seconds: number) => {
    if (!video.current) return
    video.current.currentTime = seconds
    playedUntil.current = seconds
  }, [])

  const {title = '', subtitle = ''} = source
  useEffect(() => {
    const element = video.current
    if (!takesCommands || !element) return
    const skip = (seconds: number) => seek(Math.min(Math.max(element.currentTime + seconds, 0), element.duration || 0))
    const commands = {play: () => void element.play().catch(() => undefined), pause: () => element.pause(), skip, seekTo: seek} // see `play`
    return lendLockScreen({title, subtitle, image: ''}, commands)
  }, [takesCommands, title, subtitle, seek])
  const reportCommand = ({currentTarget: {paused: isPaused}}: {currentTarget: HTMLVideoElement}) => {
    if (takesCommands && isPaused !== paused) onCommand?.({isPlaying: !isPaused})
  }

  useImperativeHandle(
    ref,
    () => ({
      seek,
      presentFullscreen: () => void video.current?.requestFullscreen().catch(() => undefined), // browsers require a user gesture
      dismissFullscreen: () => void (document.fullscreenElement === video.current && document.exitFullscreen()),
    }),
    [seek],
  )

  const reportTime = ({currentTarget: {currentTime}}: {currentTarget: HTMLVideoElement}) => {
    if (stepsBetween(playedUntil.current, currentTime, progressInterval / 1000).length > 0) onProgress?.({currentTime})
    playedUntil.current = currentTime
  }
  const reportFullscreen = useEffectEvent(() => void (document.fullscreenElement || onFullscreenExit?.()))
  useEffect(() => {
    const element = video.current
    element?.addEventListener('fullscreenchange', reportFullscreen)
    return () => element?.removeEventListener('fullscreenchange', reportFullscreen)
  }, [])

  return (
    <View {...viewProps}>
      <video
        ref={video}
        muted={muted}
        playsInline
        style={{position: 'absolute', width: '100%', height: '100%', objectFit: FIT[resizeMode]}}
        onLoadedMetadata={({currentTarget: {duration, videoWidth: width, videoHeight: height}}) => onLoad?.({duration, naturalSize: {width, height}})}
        onLoadedData={onPicture}
        onTimeUpdate={reportTime}
        onPlay={reportCommand}
        onPause={reportCommand}
        onEnded={onEnd}
        onError={({currentTarget: {error}}) => fail(error?.message || `MediaError ${error?.code}`)}
      />
    </View>
  )
}

type Props = VideoViewProps & {ref?: Ref<VideoViewHandle>}

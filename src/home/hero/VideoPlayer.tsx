import {trace} from '#/core/logger/logger'
import {trailerNotAvailableAlert} from '#/design/alerts'
import type {VideoViewProps} from '#/platform/player/contract'
import {VideoView} from '#/platform/player/VideoView'

type VideoPlayerProps = Omit<VideoViewProps, 'paused' | 'onEnd' | 'onError'> & {
  videoPaused: boolean
  /** Hides errors, because the user did not start the video. */
  isAutoplayed: boolean
  /** Shows the artwork again. */
  renderFallback: () => void
}

/** Plays a trailer once, without a loop. */
export function VideoPlayer({videoPaused, isAutoplayed, renderFallback, ...view}: VideoPlayerProps) {
  const fail = () => {
    trace(`Error loading video file ${view.source.uri}`)
    if (!isAutoplayed) trailerNotAvailableAlert()
    renderFallback()
  }
  return <VideoView {...view} paused={videoPaused} resizeMode="cover" onEnd={renderFallback} onError={fail} />
}

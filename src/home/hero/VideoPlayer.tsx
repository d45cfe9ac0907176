import {trace} from '#/core/logger/logger'
import {trailerNotAvailableAlert} from '#/design/alerts'
import type {VideoViewProps} from '#/platform/player/contract'
import {VideoView} from '#/platform/player/VideoView'

type VideoPlayerProps = Omit<VideoViewProps, 'paused' | 'onEnd' | 'onError'> & {
  videoPaused: boolean
  /** Nobody is told of a failure. */
  isUnasked: boolean
  /** Puts the artwork back. */
  renderFallback: () => void
}

/** A trailer, once from its beginning to its end. */
export function VideoPlayer({videoPaused, isUnasked, renderFallback, ...view}: VideoPlayerProps) {
  const fail = () => {
    trace(`Error loading video file ${view.source.uri}`)
    if (!isUnasked) trailerNotAvailableAlert()
    renderFallback()
  }
  return <VideoView {...view} paused={videoPaused} resizeMode="cover" onEnd={renderFallback} onError={fail} />
}

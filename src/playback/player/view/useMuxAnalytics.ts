/*
 * Keeps one analytics connector in step with the current episode in the store. A change to any
 * selected field reruns a single effect, which has three outcomes: drop the connector, hand the
 * existing one a new view, or connect for the first time. The connector sits in a ref, so it
 * outlives renders without causing them.
 */
import {useEffect, useEffectEvent} from 'react'
import {MUX_ENV_KEY} from '#/core/env'
import {trace} from '#/core/logger/logger'
import {MEDIA_TYPE} from '#/data/content/media'
import {getUserId} from '#/data/session/currentUser'
import {useAppSelector} from '#/data/store/hooks'
import type {PlayerClient} from '#/platform/player/contract'
import {useVideoAnalytics} from '#/platform/videoAnalytics/videoAnalytics'

/** Reports the current episode to the video analytics service. */
export function useMuxAnalytics(player: PlayerClient | null) {
  const [connector, initialise] = useVideoAnalytics()
  // Wrapped as an effect event so that a new function identity from the analytics hook does not
  // rerun the effect.
  const connect = useEffectEvent(initialise)
  const id = useAppSelector(({audioPlayer}) => audioPlayer.currentEpisode?.id)
  const title = useAppSelector(({audioPlayer}) => audioPlayer.currentEpisode?.title)
  const seriesID = useAppSelector(({audioPlayer}) => audioPlayer.currentEpisode?.series?.id)
  const duration = useAppSelector(({audioPlayer}) => audioPlayer.currentEpisode?.duration)
  const displayVideo = useAppSelector(({audioPlayer}) => audioPlayer.displayVideo)
  // A config without mux settings counts as enabled, with audio included.
  const enable = useAppSelector(({config}) => config.analytics.mux?.enable ?? true)
  const includeAudio = useAppSelector(({config}) => config.analytics.mux?.include_audio ?? true)

  useEffect(() => {
    if (!player) return
    const isEnabled = Boolean(id) && enable && (displayVideo || includeAudio)
    const settings = `muxEnabled: ${enable}, muxIncludeAudio: ${includeAudio}, displayVideo: ${displayVideo}`
    trace(`[Mux] ${isEnabled ? 'Enabled' : 'Disabled'} for episode ${id} - ${settings}`)
    // The ref must be emptied after destroy, or the next enabled episode would call changeVideo on
    // a destroyed connector.
    if (!isEnabled) {
      connector.current?.destroy()
      connector.current = null
      return
    }
    // The duration is scaled by 1000, so 90 is sent as 90000.
    const view = {
      video_id: id ?? '',
      video_title: title ?? '',
      video_series: seriesID ?? '',
      video_duration: (duration ?? 0) * 1000,
      video_stream_type: displayVideo ? MEDIA_TYPE.VIDEO : MEDIA_TYPE.AUDIO,
      viewer_user_id: getUserId(),
    }
    if (connector.current) connector.current.changeVideo(view)
    else connect(player, {debug: false, data: {env_key: MUX_ENV_KEY, ...view}})
  }, [player, connector, id, title, seriesID, duration, displayVideo, enable, includeAudio])
}

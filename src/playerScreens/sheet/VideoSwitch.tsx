import {VIDEO_GO_ONLINE} from '#/core/names/modalKeys'
import {ANALYTICS_ITEM_SELECTED_VALUES, ANALYTICS_SCREEN_NAMES, EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {setModal} from '#/data/modal/modal'
import {showNotice} from '#/data/modal/notices'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import type {AppThunk} from '#/data/store/rootReducer'
import {hasVideo} from '#/data/store/selectors'
import {setPlayerScreenSelectedMode} from '#/data/store/slices/audioPlayer'
import {resetEpisode} from '#/playback/player/reload'
import {VideoGoOnline} from './VideoGoOnline'
import {VideoToggle} from './VideoToggle'
import {getVideoAction, TOGGLE_STATE, type ToggleState} from './videoMode'

/** Switches between audio and video, if the episode has a video and is not casting. */
export function VideoSwitch() {
  const dispatch = useAppDispatch()
  const hasChoice = useAppSelector(
    state => Boolean(state.audioPlayer.currentSourceUrl) && hasVideo(state, state.audioPlayer.currentEpisode) && !state.chromecast.connected,
  )
  const displayVideo = useAppSelector(state => state.audioPlayer.displayVideo)
  if (!hasChoice) return null
  return (
    <VideoToggle
      selectedState={displayVideo ? TOGGLE_STATE.VIDEO : TOGGLE_STATE.AUDIO}
      doWhenToggled={({pressed}) => dispatch(pressed === TOGGLE_STATE.VIDEO ? selectVideo() : selectAudio())}
      trackAnalyticsCallback={pressed => dispatch(trackToggle(pressed))}
    />
  )
}

/** The video keeps playing behind the artwork, so that there is no gap in the sound. */
const selectAudio = () => setPlayerScreenSelectedMode(TOGGLE_STATE.AUDIO)

const selectVideo = (): AppThunk => (dispatch, getState) => {
  const action = getVideoAction(getState())
  if (action === 'goOnline') dispatch(setModal(VIDEO_GO_ONLINE, {renderChild: () => <VideoGoOnline />}))
  if (action === 'wifiOnly') dispatch(showNotice('videoWifiOnly'))
  if (action === 'show') dispatch(setPlayerScreenSelectedMode(TOGGLE_STATE.VIDEO))
  // The downloaded file is audio only, so stream the video.
  if (action === 'reload') void dispatch(resetEpisode({ignoreDownloadedEpisodes: true}))
}

const trackToggle =
  (pressed: ToggleState): AppThunk =>
  (_dispatch, getState) => {
    const episode = getState().audioPlayer.currentEpisode
    trackEvent(EVENTS.ITEM_SELECTED, {
      object_label: pressed,
      object_type: ANALYTICS_ITEM_SELECTED_VALUES.TOGGLE,
      screen_name: ANALYTICS_SCREEN_NAMES.PLAYER,
      episode_id: episode?.id,
      episode_title: episode?.title,
    })
  }

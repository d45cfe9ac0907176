import {LOADING_FLOW_UI_STATE_READY, TRACK_PLAYER_UI_STATE_BUFFERING} from '#/core/names/player'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {isPaused} from '#/data/store/selectors'
import {media} from '../media'

/** State and handler for the play button of the current episode, on the phone or a receiver. */
export function usePlayPause() {
  const dispatch = useAppDispatch()
  const isPlaying = !useAppSelector(isPaused)
  const loading = useAppSelector(({audioPlayer, chromecast}) => {
    const isDeviceBusy = chromecast.connected ? chromecast.loading : audioPlayer.trackPlayerUIState === TRACK_PLAYER_UI_STATE_BUFFERING
    return isDeviceBusy || audioPlayer.loadingFlowUIState !== LOADING_FLOW_UI_STATE_READY
  })
  return {isPlaying, loading, onPress: () => dispatch(media())[isPlaying ? 'pause' : 'play']()}
}

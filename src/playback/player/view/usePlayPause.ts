import {LOADING_FLOW_UI_STATE_READY, TRACK_PLAYER_UI_STATE_BUFFERING} from '#/core/names/player'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {isPaused} from '#/data/store/selectors'
import {media} from '../media'

/** What a play button of the current episode shows and does, on the phone or on a receiver. */
export function usePlayPause() {
  const dispatch = useAppDispatch()
  const isPlaying = !useAppSelector(isPaused)
  const loading = useAppSelector(({audioPlayer, chromecast}) => {
    const isDeviceBusy = chromecast.connected ? chromecast.loading : audioPlayer.trackPlayerUIState === TRACK_PLAYER_UI_STATE_BUFFERING
    return isDeviceBusy || audioPlayer.loadingFlowUIState !== LOADING_FLOW_UI_STATE_READY
  })
  return {isPlaying, loading, onPress: () => dispatch(media())[isPlaying ? 'pause' : 'play']()}
}

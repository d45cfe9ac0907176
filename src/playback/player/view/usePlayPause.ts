import {useCallback, useContext} from 'react'
import {errorText, warn} from '#/core/logger/logger'
import {LOADING_FLOW_UI_STATE_READY, TRACK_PLAYER_UI_STATE_BUFFERING, TRACK_PLAYER_UI_STATE_PLAYING} from '#/core/names/player'
import {useAppSelector} from '#/data/store/hooks'
import {MediaAPIContext} from '../contexts'

/** What a play button of the current episode shows and does, on the phone or on a receiver. `owner` names the button in logs. */
export function usePlayPause(owner: string) {
  const {play, pause} = useContext(MediaAPIContext)
  const paused = useAppSelector(({media}) => media.paused)
  const isPlaying = useAppSelector(({audioPlayer, media}) =>
    media.isCasting ? !media.paused : audioPlayer.trackPlayerUIState === TRACK_PLAYER_UI_STATE_PLAYING,
  )
  const loading = useAppSelector(
    ({audioPlayer}) => audioPlayer.loadingFlowUIState !== LOADING_FLOW_UI_STATE_READY || audioPlayer.trackPlayerUIState === TRACK_PLAYER_UI_STATE_BUFFERING,
  )
  const onPress = useCallback(async () => {
    try {
      await (paused ? play() : pause())
    } catch (failure) {
      warn(`${owner} -> onPlayPause -> ${paused ? 'play' : 'pause'}: ${errorText(failure)}`)
    }
  }, [owner, paused, play, pause])
  return {isPlaying, loading, onPress}
}

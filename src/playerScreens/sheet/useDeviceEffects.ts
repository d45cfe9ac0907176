import {useEffect, useRef} from 'react'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {phone} from '#/platform/phone/phone'
import {PlayerControl} from '#/platform/player/playerControl'
import {setKeepScreenOn} from '#/playback/player/adapter'
import {setHighBitrate, setLowBitrate, setMidBitrate} from '#/playback/player/commands'

/** Keeps the screen on and enables picture-in-picture while a video plays, and lowers the bitrate while it is not visible. */
export function useDeviceEffects() {
  const playerVisible = useAppSelector(state => state.audioPlayer.playerVisible)
  const isPlaying = useAppSelector(state => state.audioPlayer.isPlaying)
  const displayVideo = useAppSelector(state => state.audioPlayer.displayVideo)
  const isWatched = playerVisible && isPlaying && displayVideo

  useEffect(() => {
    setKeepScreenOn(isWatched)
    if (isWatched) PlayerControl.enablePictureInPictureOnBackground()
    else PlayerControl.disablePictureInPictureOnBackground()
  }, [isWatched])
  useBitrate(playerVisible && displayVideo, isPlaying)
}

const BITRATES = {low: setLowBitrate, mid: setMidBitrate, high: setHighBitrate}
type Bitrate = keyof typeof BITRATES

/** Only for iOS, whose player picks the bitrate by the connection alone, even if the video is not visible. */
function useBitrate(isShown: boolean, isPlaying: boolean) {
  const dispatch = useAppDispatch()
  const appState = useAppSelector(state => state.screen.appState)
  const isLoadingTrack = useAppSelector(state => state.audioPlayer.isLoadingTrack)
  const last = useRef<Bitrate | null>(null)

  useEffect(() => {
    if (isLoadingTrack) last.current = null
  }, [isLoadingTrack])

  useEffect(() => {
    if (phone.os !== 'ios' || appState === 'background') return
    const apply = (bitrate: Bitrate) => {
      if (last.current === bitrate) return
      last.current = bitrate
      dispatch(BITRATES[bitrate]())
    }
    if (isLoadingTrack && last.current !== 'mid') apply('mid')
    else if (!isShown || appState === 'inactive') apply('low')
    else if (isPlaying) apply('high')
  }, [dispatch, appState, isShown, isLoadingTrack, isPlaying])
}

import {useEffect, useRef} from 'react'
import {errorText, trace, warn} from '#/core/logger/logger'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {getReceiversEpisodeID, isCurrentEpisode, isLoadingEpisode} from '#/data/store/selectors'
import {cast} from '#/platform/cast/cast'
import {phone} from '#/platform/phone/phone'
import * as adapter from '#/playback/player/adapter'
import {applySpeed, mirrorReceiver} from '#/playback/player/commands'
import {announceReceiver} from '#/playback/player/receiver'
import {canLoadReceiversEpisode, followReceiver, loadReceiversEpisode, onSessionEnded, onSessionStarting, onStartFailed} from './castSession'
import {receiverDevice} from './commands'

/** Connects the app to the cast receiver. Stays mounted while the app runs. */
export function CastManager() {
  const dispatch = useAppDispatch()
  useEffect(() => announceReceiver(dispatch(receiverDevice())), [dispatch])
  const isCasting = useAppSelector(state => state.chromecast.connected)
  useEffect(() => {
    // The receiver only plays audio.
    if (isCasting) adapter.minimize()
  }, [isCasting])
  const canPlay = useAppSelector(state => state.audioPlayer.playerInitialized)
  useEffect(() => {
    if (!canPlay) return
    const volume = isCasting ? 0 : 1
    if (phone.os === 'ios') trace(`[Chromecast] - ${isCasting ? 'Connecting' : 'Disconnecting'} on ios, setting AVPlayer Volume to ${volume}`)
    // Muted while casting: a press on play on the lock screen also starts the phone's player for a moment.
    adapter.setVolume({volume})
  }, [isCasting, canPlay])
  return (
    <>
      <Session />
      {phone.os === 'ios' ? <PlayMuted /> : <KeepPaused />}
    </>
  )
}

function Session() {
  const dispatch = useAppDispatch()
  const client = cast.useClient()

  useEffect(() => {
    trace('[Chromecast] - Context Initializing')
    const manager = cast.sessionManager()
    if (!manager) return
    trace('[Chromecast] - sessionManager active ')
    const subscriptions = [
      manager.onStarting(onSessionStarting),
      manager.onStartFailed(() => dispatch(onStartFailed())),
      manager.onEnded((session, error) => {
        dispatch(onSessionEnded(session, error)).catch(failure => warn(`onSessionEnded: ${errorText(failure)}`))
      }),
    ]
    return () => {
      for (const unsubscribe of subscriptions) unsubscribe()
    }
  }, [dispatch])

  useEffect(() => (client ? dispatch(followReceiver(client)) : undefined), [dispatch, client])

  const episode = useAppSelector(getReceiversEpisodeID)
  const canTake = useAppSelector(canLoadReceiversEpisode)
  useEffect(() => void (episode && canTake && dispatch(loadReceiversEpisode())), [dispatch, episode, canTake])

  return null
}

/** On Android the phone's player stays paused while casting. */
function KeepPaused() {
  const dispatch = useAppDispatch()
  const playsToo = useAppSelector(({audioPlayer, chromecast}) => chromecast.connected && !audioPlayer.paused)
  useEffect(() => {
    if (playsToo) void dispatch(mirrorReceiver('pause'))
  }, [dispatch, playsToo])
  return null
}

/** On iOS the phone plays along muted while casting: that keeps the lock screen controls and the app running in the background. */
function PlayMuted() {
  const dispatch = useAppDispatch()
  const isCasting = useAppSelector(state => state.chromecast.connected)
  const canPlay = useAppSelector(state => state.audioPlayer.playerInitialized)
  const speed = useAppSelector(state => state.audioPlayer.speed)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the speed must be applied again when one of these changes
  useEffect(() => {
    if (canPlay) dispatch(applySpeed())
  }, [dispatch, isCasting, canPlay, speed])

  const command = useAppSelector(state => {
    const {connected, mediaStatus} = state.chromecast
    const playerState = (mediaStatus || null)?.playerState
    if (!connected || playerState === 'buffering') return null
    // While the phone loads the next episode, the receiver may still be playing the previous one.
    return playerState === 'playing' && isCurrentEpisode(state, getReceiversEpisodeID(state)) ? 'play' : 'pause'
  })
  const isLoading = useAppSelector(isLoadingEpisode)
  const isQueued = useRef(false)
  useEffect(() => {
    if (!command) return
    if (isLoading) {
      if (command === 'play') trace('[Chromecast] - Track is Loading or not yet begun loading, Queue it to force play')
      isQueued.current = command === 'play'
      return
    }
    trace(`[Chromecast] - ${isQueued.current ? 'Now ' : ''}Forcing AVPlayer to ${command}`)
    isQueued.current = false
    void dispatch(mirrorReceiver(command))
  }, [dispatch, command, isLoading])
  return null
}

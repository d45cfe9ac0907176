import {useEffect} from 'react'
import {errorText, trace, warn} from '#/core/logger/logger'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {getReceiversEpisodeID, isCurrentEpisode} from '#/data/store/selectors'
import {cast} from '#/platform/cast/cast'
import {phone} from '#/platform/phone/phone'
import * as adapter from '#/playback/player/adapter'
import {applySpeed, mirrorReceiver} from '#/playback/player/commands'
import {announceReceiver} from '#/playback/player/media'
import {
  canTakeEpisode,
  followPosition,
  followStatus,
  leaveReceiver,
  meetReceiver,
  onSessionEnded,
  onSessionStarting,
  onStartFailed,
  takeReceiversEpisode,
} from './castSession'
import {receiverDevice} from './commands'
import {isTakenUp} from './place'

/** Ties the application to a cast receiver, for the rest of its life. */
export function CastManager() {
  const dispatch = useAppDispatch()
  useEffect(() => announceReceiver(dispatch(receiverDevice())), [dispatch])
  const isCasting = useAppSelector(state => state.chromecast.connected)
  useEffect(() => {
    // The receiver plays no picture.
    if (isCasting) adapter.minimize()
  }, [isCasting])
  const canPlay = useAppSelector(state => state.audioPlayer.playerInitialized)
  useEffect(() => {
    // Not even for the moment until a press on the lock screen has reached the receiver.
    if (canPlay) adapter.setVolume({volume: isCasting ? 0 : 1})
  }, [isCasting, canPlay])
  return (
    <>
      <Session />
      {phone.os === 'ios' ? <SilentPhone /> : <StillPhone />}
    </>
  )
}

function Session() {
  const dispatch = useAppDispatch()
  const client = cast.useClient()
  const status = cast.useMediaStatus()
  const position = cast.useStreamPosition()

  useEffect(() => {
    trace('[Chromecast] - Context Initializing')
    const manager = cast.sessionManager()
    if (!manager) return
    trace('[Chromecast] - sessionManager active ')
    const offs = [
      manager.onStarting(onSessionStarting),
      manager.onStartFailed(() => dispatch(onStartFailed())),
      manager.onEnded((session, error) => {
        dispatch(onSessionEnded(session, error)).catch(failure => warn(`onSessionEnded: ${errorText(failure)}`))
      }),
    ]
    return () => {
      for (const off of offs) off()
    }
  }, [dispatch])

  useEffect(() => {
    if (!client) return
    dispatch(meetReceiver(client)).catch(failure => warn(`meetReceiver: ${errorText(failure)}`))
    return () => dispatch(leaveReceiver())
  }, [dispatch, client])

  useEffect(() => void (client && dispatch(followStatus(status))), [dispatch, client, status])
  useEffect(() => void (client && position && dispatch(followPosition(position))), [dispatch, client, position])

  const episode = useAppSelector(getReceiversEpisodeID)
  const canTake = useAppSelector(canTakeEpisode)
  useEffect(() => void (episode && canTake && dispatch(takeReceiversEpisode())), [dispatch, episode, canTake])

  return null
}

/** On Android the phone's player waits until the receiver has gone. */
function StillPhone() {
  const dispatch = useAppDispatch()
  const playsToo = useAppSelector(({audioPlayer, chromecast}) => chromecast.connected && !audioPlayer.paused)
  useEffect(() => {
    if (playsToo) void dispatch(mirrorReceiver('pause'))
  }, [dispatch, playsToo])
  return null
}

/** On iOS the phone plays along without a sound: that keeps its lock screen, and the application alive. */
function SilentPhone() {
  const dispatch = useAppDispatch()
  const isCasting = useAppSelector(state => state.chromecast.connected)
  const canPlay = useAppSelector(state => state.audioPlayer.playerInitialized)
  const speed = useAppSelector(state => state.audioPlayer.speed)
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new speed of the receiver's must not become the phone's
  useEffect(() => {
    if (canPlay) dispatch(applySpeed())
  }, [dispatch, isCasting, canPlay, speed])

  const wanted = useAppSelector(state => {
    const {connected, mediaStatus} = state.chromecast
    const playerState = (mediaStatus || null)?.playerState
    if (!connected || playerState === 'buffering') return null
    // The next episode is on its way to a receiver that still plays the former one.
    return playerState === 'playing' && isCurrentEpisode(state, getReceiversEpisodeID(state)) ? 'play' : 'pause'
  })
  const isReady = useAppSelector(state => isTakenUp(state) && state.audioPlayer.loadingSessionsInProgress.length === 0)
  useEffect(() => {
    if (!wanted || !isReady) return
    trace(`[Chromecast] - Forcing AVPlayer to ${wanted}`)
    void dispatch(mirrorReceiver(wanted))
  }, [dispatch, wanted, isReady])
  return null
}

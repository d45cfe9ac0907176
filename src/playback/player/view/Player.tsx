import {useCallback, useState} from 'react'
import {error, errorText, trace} from '#/core/logger/logger'
import {useAppDispatch} from '#/data/store/hooks'
import {setPlayerReady} from '#/data/store/slices/audioPlayer'
import type {PlayerClient} from '#/platform/player/contract'
import {setupPlayer} from '../commands'
import {PlayerVideoView} from './PlayerVideoView'
import {createPlayerEvents} from './playerEvents'
import {useMuxAnalytics} from './useMuxAnalytics'

/** The app's only player, for audio and video. */
export function Player() {
  const dispatch = useAppDispatch()
  const [player, setPlayer] = useState<PlayerClient | null>(null)

  const onPlayerReady = useCallback(
    (playerClient: PlayerClient) => {
      trace('[AudioVideoPlayer] onPlayerReady')
      const events = dispatch(createPlayerEvents())
      dispatch(setupPlayer({playerClient, ...events})).catch(failure => error(`setupPlayer: ${errorText(failure)}`))
      dispatch(setPlayerReady(true))
      setPlayer(playerClient)
    },
    [dispatch],
  )

  return (
    <>
      <VideoAnalytics player={player} />
      <PlayerVideoView player={player} onPlayerReady={onPlayerReady} />
    </>
  )
}

function VideoAnalytics({player}: {player: PlayerClient | null}) {
  useMuxAnalytics(player)
  return null
}

import {type RefObject, useCallback, useContext, useLayoutEffect, useRef, useState} from 'react'
import {error, errorText, trace} from '#/core/logger/logger'
import {useAppDispatch} from '#/data/store/hooks'
import {setPlayerReady} from '#/data/store/slices/audioPlayer'
import type {PlayerClient} from '#/platform/player/contract'
import {setupPlayer} from '../commands'
import {MediaAPIContext, MediaContext} from '../contexts'
import {PlayerVideoView} from './PlayerVideoView'
import {createPlayerEvents, type LatestMedia} from './playerEvents'
import {useMuxAnalytics} from './useMuxAnalytics'

/** The one player of the application, for sound and picture. */
export function Player() {
  const dispatch = useAppDispatch()
  const media = useRef({} as LatestMedia['current'])
  const [player, setPlayer] = useState<PlayerClient | null>(null)

  const onPlayerReady = useCallback(
    (playerClient: PlayerClient) => {
      trace('[AudioVideoPlayer] onPlayerReady')
      const events = dispatch(createPlayerEvents(media))
      dispatch(setupPlayer({playerClient, ...events})).catch(failure => error(`setupPlayer: ${errorText(failure)}`))
      dispatch(setPlayerReady(true))
      setPlayer(playerClient)
    },
    [dispatch],
  )

  return (
    <>
      <MediaFollower media={media} />
      <VideoAnalytics player={player} />
      <PlayerVideoView player={player} onPlayerReady={onPlayerReady} />
    </>
  )
}

/** Apart from the view, which need not be drawn again with every second that is heard. */
function MediaFollower({media}: {media: RefObject<LatestMedia['current']>}) {
  const {loadMedia, skipForward, skipBackward, seek} = useContext(MediaAPIContext)
  const {remotePlay, remotePause} = useContext(MediaContext)
  useLayoutEffect(() => {
    media.current = {loadMedia, skipForward, skipBackward, seek, remotePlay, remotePause}
  }, [media, loadMedia, skipForward, skipBackward, seek, remotePlay, remotePause])
  return null
}

function VideoAnalytics({player}: {player: PlayerClient | null}) {
  useMuxAnalytics(player)
  return null
}

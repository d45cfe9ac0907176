import {type ReactNode, useMemo} from 'react'
import {useAppSelector} from '#/data/store/hooks'
import {getReceiversEpisodeID} from '#/data/store/selectors'
import {ChromecastContext, type ChromecastValue} from './contexts'

/** What the receiver does, for screens. It changes with the seconds only while there is one. */
export function ChromecastProvider({children}: {children: ReactNode}) {
  const connected = useAppSelector(state => state.chromecast.connected)
  const paused = useAppSelector(state => state.chromecast.paused)
  const loading = useAppSelector(state => state.chromecast.loading)
  const episodeID = useAppSelector(getReceiversEpisodeID)
  const position = useAppSelector(({audioPlayer, chromecast}) => (chromecast.connected ? audioPlayer.position : 0))
  const percentageCompleted = useAppSelector(({audioPlayer, chromecast}) => (chromecast.connected ? audioPlayer.percentageCompleted : 0))
  const value = useMemo<ChromecastValue>(
    () => ({paused, connected, isPlaying: episodeID !== null, loading, percentageCompleted, position, getId: () => episodeID}),
    [paused, connected, loading, percentageCompleted, position, episodeID],
  )
  return <ChromecastContext.Provider value={value}>{children}</ChromecastContext.Provider>
}

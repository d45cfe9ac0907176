import {type ReactNode, useContext, useEffect, useMemo} from 'react'
import {ChromecastContext} from '#/car/cast/contexts'
import {airplayAnalytic} from '#/core/analytics/track'
import {useNonInitialEffect} from '#/core/hooks/useNonInitialEffect'
import {useAppDispatch} from '#/data/store/hooks'
import {setIsAirplay, setIsCasting, setIsPlaying, setPaused} from '#/data/store/slices/media'
import {airplay} from '#/platform/airplay/airplay'
import {phone} from '#/platform/phone/phone'
import {minimize} from '../adapter'
import {mirrorReceiver} from '../commands'
import {MediaAPIContext, MediaContext, MediaPlaybackContext, type MediaValue, MobileTrackPlayerContext} from '../contexts'
import {fetchAndOrSetInitialEpisode} from '../firstEpisode'
import {media, remoteCommand} from '../media'

/** One set of commands and one state for every screen, whichever device plays: the phone or a cast receiver. */
export function MediaProvider({children}: {children: ReactNode}) {
  const dispatch = useAppDispatch()
  const commands = useMemo(() => dispatch(media()), [dispatch])
  const playback = useMemo(() => ({fetchAndOrSetInitialEpisode: () => dispatch(fetchAndOrSetInitialEpisode())}), [dispatch])
  return (
    <MediaAPIContext.Provider value={commands}>
      <MediaPlaybackContext.Provider value={playback}>
        <PlayingDevice>{children}</PlayingDevice>
      </MediaPlaybackContext.Provider>
      {phone.os === 'ios' && <AirplayReporter />}
    </MediaAPIContext.Provider>
  )
}

/** The state of the device that plays, also kept in the store for those who are no screen. */
function PlayingDevice({children}: {children: ReactNode}) {
  const dispatch = useAppDispatch()
  const receiver = useContext(ChromecastContext)
  const thePhone = useContext(MobileTrackPlayerContext)
  const connected = Boolean(receiver.connected)
  const currentPlayer = connected ? receiver : thePhone
  const {paused, isPlaying} = currentPlayer

  useEffect(() => {
    // On iOS the phone plays along without a sound.
    if (!connected || thePhone.paused || phone.os === 'ios') return
    void dispatch(mirrorReceiver('pause'))
  }, [dispatch, connected, thePhone.paused])
  useEffect(() => {
    dispatch(setIsCasting({isCasting: connected}))
    // The receiver plays no picture.
    if (connected) minimize()
  }, [dispatch, connected])
  useEffect(() => void dispatch(setIsPlaying({isPlaying})), [dispatch, isPlaying])
  useEffect(() => void dispatch(setPaused({paused})), [dispatch, paused])

  const value = useMemo<MediaValue>(
    () => ({
      percentageCompleted: currentPlayer.percentageCompleted,
      position: currentPlayer.position,
      currentPlayer,
      loading: currentPlayer.loading,
      remotePlay: () => dispatch(remoteCommand('play')),
      remotePause: () => dispatch(remoteCommand('pause')),
      disconnectMediaPlayer: () => undefined,
    }),
    [dispatch, currentPlayer],
  )
  return <MediaContext.Provider value={value}>{children}</MediaContext.Provider>
}

function AirplayReporter() {
  const dispatch = useAppDispatch()
  const isAirplay = airplay.useConnected()
  useNonInitialEffect(() => {
    dispatch(setIsAirplay({isAirplay}))
    if (isAirplay) airplayAnalytic('Session Starting', 'connected')
    else airplayAnalytic('Session Ending', 'disconnected')
  }, [dispatch, isAirplay])
  return null
}

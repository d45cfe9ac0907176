import {type ReactNode, useContext, useEffect, useMemo} from 'react'
import {ChromecastAPIContext, ChromecastContext} from '#/car/cast/contexts'
import {EVENTS, type EventName} from '#/core/analytics/events'
import {airplayAnalytic} from '#/core/analytics/track'
import {useCloudinaryID} from '#/core/hooks/useCloudinaryID'
import {useNonInitialEffect} from '#/core/hooks/useNonInitialEffect'
import {errorText, trace, warn} from '#/core/logger/logger'
import {EVENT_SOURCE, EVENT_TYPE} from '#/core/names/player'
import {useAppDispatch} from '#/data/store/hooks'
import {setEventSource, setIntentionallyPaused} from '#/data/store/slices/audioPlayer'
import {setIsAirplay, setIsCasting, setIsPlaying, setPaused} from '#/data/store/slices/media'
import {airplay} from '#/platform/airplay/airplay'
import {phone} from '#/platform/phone/phone'
import * as adapter from '../adapter'
import {
  type MediaAPI,
  MediaAPIContext,
  MediaContext,
  MediaPlaybackContext,
  type MediaValue,
  MobileTrackPlayerAPIContext,
  MobileTrackPlayerContext,
} from '../contexts'
import {trackAnalytics, trackPlayAnalytics} from '../playerAnalytics'
import {openFirstEpisode} from './firstEpisode'

/** One set of commands and one state for every screen, whichever device plays: the phone or a cast receiver. */
export function MediaProvider({children}: {children: ReactNode}) {
  const commands = useCommands()
  return (
    <MediaAPIContext.Provider value={commands}>
      <FirstEpisode>
        <PlayingDevice commands={commands}>{children}</PlayingDevice>
      </FirstEpisode>
      {phone.os === 'ios' && <AirplayReporter />}
    </MediaAPIContext.Provider>
  )
}

function useCommands(): MediaAPI {
  const dispatch = useAppDispatch()
  const connected = Boolean(useContext(ChromecastContext).connected)
  const onReceiver = useContext(ChromecastAPIContext)
  const onPhone = useContext(MobileTrackPlayerAPIContext)

  return useMemo(() => {
    const device = connected ? onReceiver : onPhone
    const track = (event: EventName) => dispatch(trackAnalytics(event))
    /** The phone's player reports by itself when it plays or pauses. */
    const tell = async (command: 'play' | 'pause', report: () => void) => {
      try {
        await device[command]()
        if (connected) report()
      } catch (failure) {
        trace(`MediaProvider -> ${command}: ${errorText(failure)}`)
      }
    }
    return {
      play: () => tell('play', () => dispatch(trackPlayAnalytics())),
      trackAnalytics: track,
      pause: () => tell('pause', () => track(EVENTS.PLAYER_PAUSE)),
      seek(positionSeconds) {
        onPhone.seek(positionSeconds)
        if (connected) {
          // The phone's player reports this seek, which must not go to the receiver once more.
          dispatch(setEventSource({eventType: EVENT_TYPE.EVENT_SEEK, eventSource: EVENT_SOURCE.FROM_APP_IGNORE}))
          onReceiver.seek(positionSeconds)
        }
        track(EVENTS.PLAYER_SCRUBEND)
      },
      skipForward(resumeAfter = false) {
        void device.skipForward(resumeAfter)
        track(EVENTS.PLAYER_FAST_FORWARD)
      },
      skipBackward(resumeAfter = false) {
        void device.skipBackward(resumeAfter)
        track(EVENTS.PLAYER_REWIND)
      },
      loadMedia(media) {
        track(EVENTS.PLAYER_ONLOAD)
        const load = async () => device.loadMedia({...media, playAnalyticCallback: () => dispatch(trackPlayAnalytics())})
        load().catch(failure => warn(`MediaProvider -> loadMedia: ${errorText(failure)}`))
      },
      async setPlaybackRate(rate) {
        if (!connected || (await onReceiver.setPlaybackRate(rate))) onPhone.setPlaybackRate(rate)
      },
    }
  }, [dispatch, connected, onReceiver, onPhone])
}

function FirstEpisode({children}: {children: ReactNode}) {
  const dispatch = useAppDispatch()
  const cloudinaryID = useCloudinaryID()
  const {connected, getId} = useContext(ChromecastContext)
  const value = useMemo(
    () => ({fetchAndOrSetInitialEpisode: () => dispatch(openFirstEpisode({getReceiverEpisodeID: connected ? getId : null, cloudinaryID}))}),
    [dispatch, cloudinaryID, connected, getId],
  )
  return <MediaPlaybackContext.Provider value={value}>{children}</MediaPlaybackContext.Provider>
}

/** The state of the device that plays, also kept in the store for those who are no screen. */
function PlayingDevice({commands, children}: {commands: MediaAPI; children: ReactNode}) {
  const dispatch = useAppDispatch()
  const receiver = useContext(ChromecastContext)
  const thePhone = useContext(MobileTrackPlayerContext)
  const connected = Boolean(receiver.connected)
  const currentPlayer = connected ? receiver : thePhone
  const {paused, isPlaying} = currentPlayer

  useEffect(() => {
    // On iOS the phone plays along without a sound.
    if (!connected || thePhone.paused || phone.os === 'ios') return
    dispatch(setIntentionallyPaused(true))
    dispatch(setEventSource({eventType: EVENT_TYPE.EVENT_PAUSE, eventSource: EVENT_SOURCE.FROM_APP_IGNORE}))
    adapter.pause().catch(failure => warn(`MediaProvider -> pause the phone: ${errorText(failure)}`))
  }, [dispatch, connected, thePhone.paused])
  useEffect(() => void dispatch(setIsCasting({isCasting: connected})), [dispatch, connected])
  useEffect(() => void dispatch(setIsPlaying({isPlaying})), [dispatch, isPlaying])
  useEffect(() => void dispatch(setPaused({paused})), [dispatch, paused])

  const remote = useMemo(() => {
    // A receiver on Android is told the same for both: the phone's player stands still and cannot know which one was meant.
    const toggle = () => (paused ? commands.play() : commands.pause())
    const isToggled = connected && phone.os === 'android'
    return {remotePlay: isToggled ? toggle : commands.play, remotePause: isToggled ? toggle : commands.pause, disconnectMediaPlayer: () => undefined}
  }, [commands, connected, paused])

  const value = useMemo<MediaValue>(
    () => ({
      percentageCompleted: currentPlayer.percentageCompleted,
      position: currentPlayer.position,
      currentPlayer,
      loading: currentPlayer.loading,
      ...remote,
    }),
    [currentPlayer, remote],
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

import {useCallback, useContext, useEffect, useEffectEvent, useRef, useState} from 'react'
import {deviceInfo} from '#/core/deviceInfo'
import {useNonInitialEffect} from '#/core/hooks/useNonInitialEffect'
import {trace} from '#/core/logger/logger'
import {useRetry} from '#/data/hooks/useRetry'
import {onModeChange} from '#/data/store/actions/appMode'
import {initializeCuratedMixStorage} from '#/data/store/actions/curatedMixStorage'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {isOnline, isPaused} from '#/data/store/selectors'
import {setIsRestrictedBattery, setIsTrackPlayerSpatialAudioEnabled} from '#/data/store/slices/audioPlayer'
import {setCustomerUserAgent} from '#/data/store/slices/customer'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {DeeplinkContext} from '#/navigation/links/contexts'
import {DEEPLINK_ROUTES} from '#/navigation/links/table'
import {phone} from '#/platform/phone/phone'
import {timer} from '#/platform/timer/timer'
import {isStoredMedia} from '#/playback/downloads/engine'
import {reset} from '../commands'
import {fetchAndOrSetInitialEpisode} from '../firstEpisode'
import {watchOpenings} from '../loadingSession'
import {setCanFetchRecentEpisode} from '../playerState'
import {keepSendingHistory} from '../progress/historyQueue'
import {catchUpWithOtherDevices} from '../progress/listening'
import {makeRoomForMode, suitsCurrentMode} from '../progress/opening'
import {restoreWaitingPlaces} from '../progress/place'
import {rebuildQueue, repairQueue} from '../queue'
import {canPlayOnFromDevice, isFilmStranded, leaveWifi, onSubscribeToBrimola, onToggleAtmos, reloadEpisode, resetEpisode} from '../reload'

/** Ties the player to the application and its listener, as long as somebody is signed in. */
export function AudioPlayer() {
  useAppLife()
  useActiveApp()
  useFirstEpisode()
  useReloads()
  useSpatialAudio()
  return null
}

function useAppLife() {
  const dispatch = useAppDispatch()
  useEffect(() => {
    const {platform, appVersion, buildNumber} = deviceInfo
    dispatch(setCustomerUserAgent({userAgent: `brimola/${platform}/v${appVersion}/${buildNumber}`}))
    void dispatch(initializeCuratedMixStorage())
    void dispatch(restoreWaitingPlaces())
    return () => {
      void dispatch(reset())
      trace('Unmount Audioplayer')
    }
  }, [dispatch])
}

const ASK_OTHER_DEVICES_MS = 60_000

/** In front and online, the device tells and learns what it could not before. Android may have begun to restrict the application. */
function useActiveApp() {
  const dispatch = useAppDispatch()
  const isActive = useAppSelector(state => state.screen.appState === 'active')
  const canSend = useAppSelector(isOnline)
  const canAsk = canSend && isActive

  // biome-ignore lint/correctness/useExhaustiveDependencies: opening or leaving the application is a reason to try at once
  useEffect(() => (canSend ? keepSendingHistory() : undefined), [canSend, isActive])

  const isWaiting = useAppSelector(isPaused)
  useEffect(() => {
    if (canAsk) void dispatch(catchUpWithOtherDevices())
  }, [dispatch, canAsk])
  useEffect(() => {
    if (!canAsk || !isWaiting) return
    const interval = timer.setInterval(() => void dispatch(catchUpWithOtherDevices()), ASK_OTHER_DEVICES_MS)
    return () => timer.clearInterval(interval)
  }, [dispatch, canAsk, isWaiting])

  const hasQueueFailed = useAppSelector(state => state.playlist.hasFailed)
  useEffect(() => {
    if (canAsk && hasQueueFailed) void dispatch(repairQueue())
  }, [dispatch, canAsk, hasQueueFailed])

  useEffect(() => {
    if (!isActive || phone.os !== 'android') return
    void phone.backgroundRestricted().then(isRestrictedBattery => {
      trace(`Battery Setting restricted: ${isRestrictedBattery}`)
      dispatch(setIsRestrictedBattery({isRestrictedBattery}))
    })
  }, [dispatch, isActive])
}

/** Once after sign-in, as soon as the tier and the home page's mode are known: both decide what may be opened. */
function useFirstEpisode() {
  const dispatch = useAppDispatch()
  const [isMissing, setIsMissing] = useState(false)
  const open = useCallback(async () => setIsMissing(!(await dispatch(fetchAndOrSetInitialEpisode()))), [dispatch])
  useRetry(isMissing, open)

  const isAskedFor = useAppSelector(state => state.audioPlayer.canFetchRecentEpisode)
  const isDecided = useAppSelector(({customer, appMode}) => Boolean(customer.customer.entitlement) && Boolean(appMode.mode))

  const link = useContext(DeeplinkContext)
  const willLinkPlay = link.route === DEEPLINK_ROUTES.PLAYER && Boolean(link.navProps?.episodeID)
  const [hasOpened] = useState(watchOpenings)
  const openUnlessAsked = useEffectEvent(() => {
    // Another episode is on its way. Should it not arrive, the repetition brings this one.
    if (willLinkPlay || hasOpened()) setIsMissing(true)
    else void open()
  })

  useEffect(() => {
    if (!isDecided || !isAskedFor) return
    dispatch(setCanFetchRecentEpisode(false))
    openUnlessAsked()
  }, [dispatch, isDecided, isAskedFor])

  const makeRoom = useCallback(async () => {
    if (await dispatch(makeRoomForMode())) await open()
  }, [dispatch, open])
  useEffect(() => onModeChange(() => void makeRoom()), [makeRoom])
  // What a receiver has played to others in the room does not wait here for the children.
  const isCasting = useAppSelector(state => state.chromecast.connected)
  const makeRoomUnlessSuitable = useEffectEvent(() => {
    if (!dispatch(suitsCurrentMode())) void makeRoom()
  })
  useNonInitialEffect(() => {
    if (!isCasting) makeRoomUnlessSuitable()
  }, [isCasting])
}

/** What the listener is entitled to and wants may change while an episode is loaded. */
function useReloads() {
  const dispatch = useAppDispatch()
  const isPlusUser = useIsEntitled()
  const hasReloadedForPlus = useRef(false)
  useEffect(() => {
    if (!isPlusUser || hasReloadedForPlus.current) return
    hasReloadedForPlus.current = true
    void dispatch(onSubscribeToBrimola())
  }, [dispatch, isPlusUser])
  // What plays may be heard to its end, but other episodes follow.
  useNonInitialEffect(() => void dispatch(rebuildQueue()), [isPlusUser])

  const playsAtmos = useAppSelector(({audioPlayer, settings}) => audioPlayer.spatialAudioEnabled && Boolean(settings.settings.isAtmosEnabled))
  const headphones = useAppSelector(state => state.audioPlayer.spatialAudioEnabled)
  const formerHeadphones = useRef(headphones)
  useNonInitialEffect(() => void dispatch(onToggleAtmos({playsOn: headphones === formerHeadphones.current})), [playsAtmos])
  useEffect(() => {
    formerHeadphones.current = headphones
  }, [headphones])

  const videoWifiOnly = useAppSelector(({settings}) => Boolean(settings.settings.videoWifiOnly))
  useNonInitialEffect(() => {
    if (!videoWifiOnly) void dispatch(resetEpisode())
  }, [videoWifiOnly])
  const isStrandedFilm = useAppSelector(isFilmStranded)
  useEffect(() => {
    if (isStrandedFilm) void dispatch(leaveWifi())
  }, [dispatch, isStrandedFilm])

  // The choice on advertising goes out with the stream: what waits in a pause is loaded again.
  const adOptOut = useAppSelector(({settings}) => Boolean(settings.settings.adOptOut))
  const stream = useAppSelector(({audioPlayer}) => (isStoredMedia(audioPlayer.currentSourceUrl) ? null : audioPlayer.currentSourceUrl))
  const isPausedHere = useAppSelector(({audioPlayer, chromecast}) => audioPlayer.paused && audioPlayer.playheadStartPosition != null && !chromecast.connected)
  const loadedWith = useRef({stream, adOptOut})
  useEffect(() => {
    if (loadedWith.current.stream !== stream) loadedWith.current = {stream, adOptOut}
    if (!stream || !isPausedHere || loadedWith.current.adOptOut === adOptOut) return
    loadedWith.current = {stream, adOptOut}
    void dispatch(reloadEpisode({autoPlayOnLoad: false}))
  }, [dispatch, stream, adOptOut, isPausedHere])

  const isStranded = useAppSelector(canPlayOnFromDevice)
  useEffect(() => {
    if (isStranded) void dispatch(reloadEpisode())
  }, [dispatch, isStranded])
}

function useSpatialAudio() {
  const dispatch = useAppDispatch()
  useEffect(() => {
    if (phone.os !== 'ios') return
    const setEnabled = (spatialAudioEnabled: boolean) => dispatch(setIsTrackPlayerSpatialAudioEnabled({spatialAudioEnabled}))
    void phone.spatialAudio().then(isEnabled => {
      trace(`[SpatialAudio] - checkSpatial() = ${isEnabled}`)
      setEnabled(isEnabled)
    })
    return phone.onSpatialAudio(isEnabled => {
      trace(`[SpatialAudio] - isSpatialAudioEnabled ${isEnabled}`)
      setEnabled(isEnabled)
    })
  }, [dispatch])
}

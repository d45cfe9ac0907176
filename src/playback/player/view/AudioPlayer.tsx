import {useCallback, useContext, useEffect, useEffectEvent, useRef, useState} from 'react'
import {deviceInfo} from '#/core/deviceInfo'
import {useNonInitialEffect} from '#/core/hooks/useNonInitialEffect'
import {trace} from '#/core/logger/logger'
import {useRetry} from '#/data/hooks/useRetry'
import {moduleState} from '#/data/session/signOutHooks'
import {onModeChange} from '#/data/store/actions/appMode'
import {initializeCuratedMixStorage} from '#/data/store/actions/curatedMixStorage'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {getPlayerPhase, isOnline, isPaused} from '#/data/store/selectors'
import {setIsRestrictedBattery, setIsTrackPlayerSpatialAudioEnabled} from '#/data/store/slices/audioPlayer'
import {setCustomerUserAgent} from '#/data/store/slices/customer'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {DeeplinkContext} from '#/navigation/links/contexts'
import {DEEPLINK_ROUTES} from '#/navigation/links/table'
import {phone} from '#/platform/phone/phone'
import {timer} from '#/platform/timer/timer'
import {isStoredMedia} from '#/playback/downloads/engine'
import {fetchAndOrSetInitialEpisode} from '../firstEpisode'
import {watchOpenings} from '../loadingSession'
import {setCanFetchRecentEpisode} from '../playerState'
import {keepSendingHistory} from '../progress/historyQueue'
import {restoreWaitingPlaces} from '../progress/place'
import {catchUpWithOtherDevices} from '../progress/position'
import {applyModeToPlayer, suitsCurrentMode} from '../progress/recentEpisode'
import {rebuildQueue, repairQueue} from '../queue'
import {canPlayOnFromDevice, isVideoWithoutWifi, onSubscribeToBrimola, onToggleAtmos, onWifiLost, reloadEpisode, resetEpisode} from '../reload'

/** Connects the player to the app's state and the user's settings. Mounted while a user is signed in. */
export function AudioPlayer() {
  useStart()
  useActiveApp()
  useFirstEpisode()
  useReloads()
  useSpatialAudio()
  return null
}

function useStart() {
  const dispatch = useAppDispatch()
  useEffect(() => {
    const {platform, appVersion, buildNumber} = deviceInfo
    dispatch(setCustomerUserAgent({userAgent: `brimola/${platform}/v${appVersion}/${buildNumber}`}))
    void dispatch(initializeCuratedMixStorage())
    void dispatch(restoreWaitingPlaces())
    // Playback continues: Android may unmount all screens in the background. A sign-out resets the player itself.
    return () => trace('Unmount Audioplayer')
  }, [dispatch])
}

const POLLING_MS = 60_000

/** Sends queued progress while online, and polls for progress from other devices in the foreground. Also checks Android's battery restriction. */
function useActiveApp() {
  const dispatch = useAppDispatch()
  const isActive = useAppSelector(state => state.screen.appState === 'active')
  const canSend = useAppSelector(isOnline)
  const canPoll = canSend && isActive

  // biome-ignore lint/correctness/useExhaustiveDependencies: moving to the foreground or background should retry at once
  useEffect(() => {
    if (canSend) return keepSendingHistory()
    trace('Skipping sync listening history, internet not reachable')
  }, [canSend, isActive])

  const isPausedNow = useAppSelector(isPaused)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the user may have played on another device while the app was in the background
  useEffect(() => {
    if (canSend) void dispatch(catchUpWithOtherDevices())
  }, [dispatch, canSend, isActive])
  useEffect(() => {
    if (!canPoll || !isPausedNow) return
    const interval = timer.setInterval(() => void dispatch(catchUpWithOtherDevices()), POLLING_MS)
    return () => timer.clearInterval(interval)
  }, [dispatch, canPoll, isPausedNow])

  const hasQueueFailed = useAppSelector(state => state.playlist.hasFailed)
  useEffect(() => {
    if (canPoll && hasQueueFailed) void dispatch(repairQueue())
  }, [dispatch, canPoll, hasQueueFailed])

  useEffect(() => {
    if (!isActive || phone.os !== 'android') return
    void phone.isBackgroundRestricted().then(isRestrictedBattery => {
      trace(`Battery Setting restricted: ${isRestrictedBattery}`)
      dispatch(setIsRestrictedBattery({isRestrictedBattery}))
    })
  }, [dispatch, isActive])
}

/** Runs once after sign-in, when the user's tier and the app mode are known: both decide which episodes may be opened. */
function useFirstEpisode() {
  const dispatch = useAppDispatch()
  const [isMissing, setIsMissing] = useState(false)
  const open = useCallback(async () => setIsMissing(!(await dispatch(fetchAndOrSetInitialEpisode()))), [dispatch])
  useRetry(isMissing, open)

  const isRequested = useAppSelector(state => state.audioPlayer.canFetchRecentEpisode)
  const isReady = useAppSelector(({customer, appMode}) => Boolean(customer.customer.entitlement) && Boolean(appMode.mode))

  const link = useContext(DeeplinkContext)
  const willLinkPlay = link.route === DEEPLINK_ROUTES.PLAYER && Boolean(link.navProps?.episodeID)
  const [hasOpened] = useState(watchOpenings)
  const openUnlessReplaced = useEffectEvent(() => {
    // Another episode is being opened. If that fails, `useRetry` loads this one.
    if (willLinkPlay || hasOpened()) setIsMissing(true)
    else void open()
  })

  useEffect(() => {
    if (!isReady || !isRequested) return
    dispatch(setCanFetchRecentEpisode(false))
    openUnlessReplaced()
  }, [dispatch, isReady, isRequested])

  const applyMode = useCallback(async () => {
    if (await dispatch(applyModeToPlayer())) await open()
  }, [dispatch, open])
  useEffect(() => onModeChange(() => void applyMode()), [applyMode])
  const isCasting = useAppSelector(state => state.chromecast.connected)
  const onCastingEnd = useEffectEvent(() => {
    // In kids mode, the receiver's episode must not stay in the player. If it has ended, the player is empty: look for another one.
    void (dispatch(suitsCurrentMode()) ? open() : applyMode())
  })
  useNonInitialEffect(() => {
    if (!isCasting) onCastingEnd()
  }, [isCasting])
}

const hasReloadedForPlus = moduleState('user', () => false)

/** Reloads the current episode when the user's tier, settings or network call for another version of it. */
function useReloads() {
  const dispatch = useAppDispatch()
  const isPlusUser = useIsEntitled()
  useEffect(() => {
    if (!isPlusUser || hasReloadedForPlus.value) return
    hasReloadedForPlus.value = true
    void dispatch(onSubscribeToBrimola())
  }, [dispatch, isPlusUser])
  // The current episode may play to its end, but the queue changes.
  useNonInitialEffect(() => void dispatch(rebuildQueue()), [isPlusUser])

  const playsAtmos = useAppSelector(({audioPlayer, settings}) => audioPlayer.spatialAudioEnabled && Boolean(settings.settings.isAtmosEnabled))
  const headphones = useAppSelector(state => state.audioPlayer.spatialAudioEnabled)
  const previousHeadphones = useRef(headphones)
  useNonInitialEffect(() => void dispatch(onToggleAtmos({playsOn: headphones === previousHeadphones.current})), [playsAtmos])
  useEffect(() => {
    previousHeadphones.current = headphones
  }, [headphones])

  const videoWifiOnly = useAppSelector(({settings}) => Boolean(settings.settings.videoWifiOnly))
  useNonInitialEffect(() => {
    if (!videoWifiOnly) void dispatch(resetEpisode())
  }, [videoWifiOnly])
  const isStrandedFilm = useAppSelector(isVideoWithoutWifi)
  useEffect(() => {
    if (isStrandedFilm) void dispatch(onWifiLost())
  }, [dispatch, isStrandedFilm])

  // The ad opt-out is sent with the stream's requests, so a paused stream reloads when it changes.
  const adOptOut = useAppSelector(({settings}) => Boolean(settings.settings.adOptOut))
  const stream = useAppSelector(({audioPlayer}) => (isStoredMedia(audioPlayer.currentSourceUrl) ? null : audioPlayer.currentSourceUrl))
  const isPausedHere = useAppSelector(state => state.audioPlayer.paused && getPlayerPhase(state) === 'ready' && !state.chromecast.connected)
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

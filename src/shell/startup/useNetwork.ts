import {useEffect, useRef} from 'react'
import {GRAPHQL_ENDPOINT} from '#/core/env'
import {logAndSetSessionProperty, OFFLINE_MODAL_SESSION_PROPERTIES, trace} from '#/core/logger/logger'
import {OFFLINE_MODAL_KEY} from '#/core/names/modalKeys'
import {REACHABILITY_TIMEOUT, timeout} from '#/core/timeout'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {removeModal} from '#/data/modal/modal'
import {isNoticeEntry, type Notices, showNotice} from '#/data/modal/notices'
import {moduleState} from '#/data/session/signOutHooks'
import {useAppDispatch, useAppSelector, useSelectorRef} from '#/data/store/hooks'
import type {AppThunk} from '#/data/store/rootReducer'
import {isOnline, isPaused} from '#/data/store/selectors'
import {setDetails, setIsConnectedAndInternetReachable, setIsOfflineBuffered, setNetworkType} from '#/data/store/slices/netInfo'
import {ifStillMounted} from '#/platform/async/staleResponses'
import type {Off} from '#/platform/contract'
import type {Report} from '#/platform/network/contract'
import {network} from '#/platform/network/network'
import {phone} from '#/platform/phone/phone'
import {shouldDisplayOfflineModal} from '#/shell/offline/rule'

/**
 * Calls `receive` with each network report and returns a cleanup function. In the background it ignores a lost connection until the app returns,
 * but passes on a regained one and a change from Wi-Fi to mobile data: playback and downloads depend on them.
 */
function followReports(receive: (report: Report) => void): Off {
  let isPocketed = false
  const off = network.onReport(report => {
    if (!isPocketed) receive(report)
    else if (report.isConnected) receive({...report, isInternetReachable: report.isInternetReachable || null})
  })
  const offAppState = phone.onAppState(appState => {
    isPocketed = appState !== 'active'
    if (!isPocketed) network.refresh()
  })
  return () => {
    off()
    offAppState()
  }
}

type Settings = {
  /** The URL that is tried first to check whether the internet is reachable. */
  reachabilityUrl: string
  /** How long the connection must be lost before `isOfflineBuffered` is set, in milliseconds. */
  offlineBufferDuration: number
}

/** Whether the notice was shown for the current loss of the network. Not a ref, because Android may recreate all screens meanwhile. */
const hasBeenTold = moduleState('device', () => false)

/**
 * Closes the offline notice, and opens the episode that it was about. In the background this waits until the user returns; if another episode is
 * playing there, that one continues instead.
 */
const endOfflineNotice = (): AppThunk => (dispatch, getState) => {
  const isInBackground = getState().screen.appState !== 'active'
  if (isInBackground && isPaused(getState())) return
  const notice = getState().modal.modals[OFFLINE_MODAL_KEY]
  dispatch(removeModal(OFFLINE_MODAL_KEY))
  if (notice && isNoticeEntry(notice) && !isInBackground) (notice.props as Notices['offline']).retryAction?.()
}

/** Writes the platform's network reports to the store, and shows the offline notice. Mount only once, after the splash. */
export function useNetwork({reachabilityUrl, offlineBufferDuration}: Settings) {
  const dispatch = useAppDispatch()
  const lastReport = useRef<Report | null>(null)

  useEffect(() => network.configure({addresses: [reachabilityUrl, GRAPHQL_ENDPOINT]}), [reachabilityUrl])

  useEffect(() => {
    trace('[Startup] - Initializing Network')
    return followReports(report => {
      const {isConnected, isInternetReachable, type, details} = report
      lastReport.current = report
      trace(`netInfo:: isConnected: ${isConnected}, isInternetReachable: ${isInternetReachable}`)
      if (type) dispatch(setNetworkType(type))
      if (details) dispatch(setDetails(details))
      if (isInternetReachable === null) return
      // Wi-Fi without internet access counts as offline.
      const isReachable = isConnected && isInternetReachable
      trace(`netInfo:: setIsOffline: ${!isReachable}`)
      dispatch(setIsConnectedAndInternetReachable({isConnectedAndInternetReachable: isReachable}))
    })
  }, [dispatch])

  const isOffline = useAppSelector(state => state.netInfo.isOffline)
  useEffect(() => {
    const isInBackground = phone.appState() === 'background'
    if (!isOffline || isInBackground) {
      dispatch(setIsOfflineBuffered(isOffline))
      return
    }
    // Ignore a stale result that arrives after the network is back.
    let drop: (() => void) | undefined
    const timer = setTimeout(() => {
      const answer = timeout({callback: network.reach, timeoutValue: REACHABILITY_TIMEOUT, name: 'checkReachabilityUrl'})
      drop = ifStillMounted(answer, isReachable => isReachable !== true && dispatch(setIsOfflineBuffered(true)))
    }, offlineBufferDuration)
    return () => {
      clearTimeout(timer)
      drop?.()
    }
  }, [isOffline, offlineBufferDuration, dispatch])

  // Show the notice only once per loss: users can then go from the downloads to Home and the settings without seeing it again.
  const isLost = useAppSelector(state => state.netInfo.isOfflineBuffered)
  useEffect(() => {
    if (!isLost) hasBeenTold.value = false
  }, [isLost])

  const isNoticeOpen = useSelectorRef(state => OFFLINE_MODAL_KEY in state.modal.modals)
  const shouldDisplayNotice = useAppSelector(shouldDisplayOfflineModal)
  useEffect(() => {
    if (!shouldDisplayNotice) {
      dispatch(removeModal(OFFLINE_MODAL_KEY))
      return
    }
    if (hasBeenTold.value) return
    hasBeenTold.value = true
    // It may be open already, with an episode that waits for the network.
    if (isNoticeOpen.current) return
    dispatch(showNotice('offline'))
    logAndSetSessionProperty(OFFLINE_MODAL_SESSION_PROPERTIES.DISPLAYED, {screen: 'useNetwork', ...lastReport.current})
    trackEvent(EVENTS.MODAL_OFFLINE_DISPLAYED, {...lastReport.current})
  }, [shouldDisplayNotice, isNoticeOpen, dispatch])

  const isNoticeOutdated = useAppSelector(state => isOnline(state) && OFFLINE_MODAL_KEY in state.modal.modals)
  const appState = useAppSelector(state => state.screen.appState)
  // biome-ignore lint/correctness/useExhaustiveDependencies(appState): try again when the user returns
  useEffect(() => {
    if (isNoticeOutdated) dispatch(endOfflineNotice())
  }, [isNoticeOutdated, appState, dispatch])

  const isForcedOffline = useAppSelector(state => state.netInfo.isForcedOffline)
  const hasInitializedNetInfoState = useAppSelector(state => state.netInfo.hasInitializedNetInfoState)
  return {isOnline: useAppSelector(isOnline), hasInitializedNetInfoState, isForcedOffline}
}

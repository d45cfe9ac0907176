import {useEffect, useRef, useState} from 'react'
import {EVENTS} from '#/core/analytics/events'
import {trackEvent} from '#/core/analytics/track'
import {logAndSetSessionProperty, OFFLINE_MODAL_SESSION_PROPERTIES, trace} from '#/core/logger/logger'
import {removeModal} from '#/core/modal/modal'
import {showNotice} from '#/core/modal/notices'
import {OFFLINE_MODAL_KEY} from '#/core/names/modalKeys'
import {whenAnswered} from '#/core/order/lateAnswers'
import {REACHABILITY_TIMEOUT, timeout} from '#/core/timeout'
import {checkReachabilityUrl} from '#/data/api/rest'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {isOnline} from '#/data/store/selectors'
import {setDetails, setIsConnectedAndInternetReachable, setIsOfflineBuffered, setNetworkType} from '#/data/store/slices/netInfo'
import type {Off} from '#/platform/contract'
import type {Report} from '#/platform/network/contract'
import {network} from '#/platform/network/network'
import {phone} from '#/platform/phone/phone'
import {shouldDisplayOfflineModal} from '#/shell/offline/rule'

/**
 * Calls back with each report. With the phone in a pocket it counts that the network is back, or no longer a Wi-Fi: what plays next and what is
 * being downloaded depend on it. A loss that begins there counts once somebody looks.
 */
function followReports(receive: (report: Report) => void): Off {
  let isPocketed = false
  const off = network.onReport(report => {
    if (report.isConnected || !isPocketed) receive(report)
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
  /** Asked before a reported loss of network is believed. */
  reachabilityUrl: string
  /** How long a loss must last, in milliseconds. */
  offlineBufferDuration: number
}

/** Turns the platform's reports into the store's view of the network, and raises the offline notice. Mounted once, after the splash. */
export function useNetwork({reachabilityUrl, offlineBufferDuration}: Settings) {
  const dispatch = useAppDispatch()
  const [isOffline, setIsOffline] = useState(false)
  const lastReport = useRef<Report | null>(null)

  useEffect(() => {
    trace('[Startup] - Initializing Network')
    return followReports(report => {
      const {isConnected, isInternetReachable, type, details} = report
      lastReport.current = report
      trace(`netInfo:: isConnected: ${isConnected}, isInternetReachable: ${isInternetReachable}`)
      if (type) dispatch(setNetworkType(type))
      if (details) dispatch(setDetails(details))
      if (isInternetReachable === null) return
      // That our own address is silent says nothing about the others: a failure there must not tell everybody that they are offline.
      trace(`netInfo:: setIsOffline: ${!isConnected}`)
      setIsOffline(!isConnected)
      dispatch(setIsConnectedAndInternetReachable({isConnectedAndInternetReachable: isConnected}))
    })
  }, [dispatch])

  useEffect(() => {
    const isInBackground = phone.appState() === 'background'
    if (!isOffline || isInBackground) {
      dispatch(setIsOfflineBuffered(isOffline))
      return
    }
    // An answer that comes after the network is back belongs to a loss that is over.
    let drop: (() => void) | undefined
    const timer = setTimeout(() => {
      const callback = () => checkReachabilityUrl(reachabilityUrl)
      const answer = timeout({callback, timeoutValue: REACHABILITY_TIMEOUT, name: 'checkReachabilityUrl'})
      drop = whenAnswered(answer, isReachable => isReachable !== true && dispatch(setIsOfflineBuffered(true)))
    }, offlineBufferDuration)
    return () => {
      clearTimeout(timer)
      drop?.()
    }
  }, [isOffline, reachabilityUrl, offlineBufferDuration, dispatch])

  // Once for each loss: whoever has gone on to the downloads still comes to Home, and from there to the settings.
  const hasBeenTold = useRef(false)
  const isLost = useAppSelector(state => state.netInfo.isOfflineBuffered)
  useEffect(() => {
    if (!isLost) hasBeenTold.current = false
  }, [isLost])

  const shouldDisplayNotice = useAppSelector(shouldDisplayOfflineModal)
  useEffect(() => {
    if (!shouldDisplayNotice) {
      dispatch(removeModal(OFFLINE_MODAL_KEY))
      return
    }
    if (hasBeenTold.current) return
    hasBeenTold.current = true
    dispatch(showNotice('offline'))
    logAndSetSessionProperty(OFFLINE_MODAL_SESSION_PROPERTIES.DISPLAYED, {screen: 'useNetwork', ...lastReport.current})
    trackEvent(EVENTS.MODAL_OFFLINE_DISPLAYED, {...lastReport.current})
  }, [shouldDisplayNotice, dispatch])

  const isForcedOffline = useAppSelector(state => state.netInfo.isForcedOffline)
  const hasInitializedNetInfoState = useAppSelector(state => state.netInfo.hasInitializedNetInfoState)
  return {isOnline: useAppSelector(isOnline), hasInitializedNetInfoState, isForcedOffline}
}

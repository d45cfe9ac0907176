import {useEffect, useRef, useState} from 'react'
import {refreshCustomerData} from '#/accounts/session/customer'
import {refreshThirdPartyData, setUserIdentifiers} from '#/accounts/session/identifiers'
import {useHubListener} from '#/accounts/session/useHubListener'
import {afterPaint} from '#/core/afterPaint'
import {checkPing} from '#/core/connectivity'
import {
  isAutomation,
  ONETRUST_DOMAIN_IDENTIFIER_ANDROID,
  ONETRUST_DOMAIN_IDENTIFIER_IOS,
  ONETRUST_STORAGE_LOCATION,
  PENTHERA_PRIVATE_KEY,
  PENTHERA_PUBLIC_KEY,
  REST_ENDPOINT,
} from '#/core/env'
import {useNonInitialEffect} from '#/core/hooks/useNonInitialEffect'
import {
  addEmbraceSessionProperty,
  error,
  errorText,
  info,
  initializeOfflineModalSessionProperties,
  logAndSetSessionProperty,
  OFFLINE_MODAL_SESSION_PROPERTIES,
  trace,
  warn,
} from '#/core/logger/logger'
import {OFFLINE_BUFFER_TIMEOUT} from '#/core/timeout'
import {saveCustomerTimezone} from '#/data/api/rest'
import {fetchBrazeFeatureFlags} from '#/data/featureFlags'
import {showNotice} from '#/data/modal/notices'
import {getUserIdSilently, useUserId} from '#/data/session/currentUser'
import {moduleState} from '#/data/session/signOutHooks'
import {useAppDispatch, useAppSelector, useSelectorRef} from '#/data/store/hooks'
import type {AppThunk} from '#/data/store/rootReducer'
import {setForcedOffline} from '#/data/store/slices/netInfo'
import {setOneTrustSDKInitialized} from '#/data/store/slices/startup'
import {consent} from '#/platform/consent/consent'
import {downloadEngine} from '#/platform/downloadEngine/downloadEngine'
import {network} from '#/platform/network/network'
import {phone} from '#/platform/phone/phone'
import {setCanFetchRecentEpisode} from '#/playback/player/playerState'
import {syncListeningHistory} from '#/playback/player/progress/historyQueue'
import {networkCheckTimeout} from './splash'
import {useConfigManager} from './useConfigManager'
import {useNetwork} from './useNetwork'

const PING_INTERVAL_MS = 30_000

/** Runs the startup effects that follow the splash. Their order matters. */
export function PostSplashStartupManager() {
  useHubListener()
  useConfigManager()
  const reachabilityUrl = useAppSelector(state => state.config.reachability_url) || REST_ENDPOINT
  const offlineBufferMs = useAppSelector(state => state.config.offline_buffer_duration_ms) || OFFLINE_BUFFER_TIMEOUT
  const {isOnline, isForcedOffline} = useNetwork({reachabilityUrl, offlineBufferDuration: offlineBufferMs})

  useDownloadEngineStart(isOnline)
  useConsentStart(isOnline)
  useSignedInSetUp()
  useForcedOfflineNotice(isForcedOffline)
  useForcedOfflinePing(isForcedOffline)
  useOutsideServicesRefresh(isOnline)
  return null
}

function useDownloadEngineStart(isOnline: boolean) {
  const wasStarted = useRef(false)
  useEffect(() => {
    if (phone.os !== 'android' || !isOnline || wasStarted.current) return
    trace('[Startup - Post-Online] Calling Penthera.startup')
    try {
      downloadEngine.startup(PENTHERA_PUBLIC_KEY, PENTHERA_PRIVATE_KEY)
      wasStarted.current = true
    } catch (failure) {
      error('[Startup - Post-Online] PentheraStartupCallError', {error: errorText(failure)})
    }
  }, [isOnline])
}

function useConsentStart(isOnline: boolean) {
  const dispatch = useAppDispatch()
  const isInitialized = useAppSelector(state => state.startup.oneTrustInitialized)
  useEffect(() => {
    if (!isOnline || isInitialized) return
    const domain = phone.os === 'ios' ? ONETRUST_DOMAIN_IDENTIFIER_IOS : ONETRUST_DOMAIN_IDENTIFIER_ANDROID
    consent
      .start(ONETRUST_STORAGE_LOCATION, domain, 'en', {}, true)
      .then(result => info(`Download status is ${result?.status ?? false}.`))
      .catch(failure => warn(`OneTrust download failed with error ${errorText(failure)}`))
      .finally(() => dispatch(setOneTrustSDKInitialized(true)))
  }, [dispatch, isOnline, isInitialized])
}

/** Runs once for each signed-in user, also when one replaces another without a sign-out. */
function useSignedInSetUp() {
  const dispatch = useAppDispatch()
  const hasAuthedUser = useAppSelector(state => state.startup.hasAuthedUser)
  const userId = useUserId()
  useEffect(() => {
    if (hasAuthedUser && userId) return afterPaint(() => void dispatch(finishSetupWithUserData(userId)))
  }, [dispatch, hasAuthedUser, userId])
}

const finishSetupWithUserData =
  (userId: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const hasSignedOut = () => getUserIdSilently() !== userId
    trace('[Startup - Post-Auth] Finish Setup With User Data')
    // The user pool has just responded, so the network is back: refresh the report for the player.
    if (getState().netInfo.isOffline) network.refresh()
    trace('[Startup - Post-Auth] Set User Identifiers')
    await setUserIdentifiers()
    trace('[Startup - Post-Auth] Save Customer Timezone')
    void saveCustomerTimezone()
    trace('[Startup - Post-Auth] Get Customer Data')
    const customer = await dispatch(refreshCustomerData({networkCheckTimeout: networkCheckTimeout(getState().config.network_check_timeout_ms)}))
    if (hasSignedOut()) return
    info(`[Startup - Post-Auth] Customer Entitlement: ${customer?.entitlement ?? ''}`)
    addEmbraceSessionProperty({property: 'startupEntitlement', propertyValue: customer?.entitlement ?? ''})
    initializeOfflineModalSessionProperties()
    trace('[Startup - Post-Auth] Get Braze Feature Flags')
    void fetchBrazeFeatureFlags() // the player does not wait for the marketing service
    trace('[Startup - Post-Auth] Sync User Listening History')
    await syncListeningHistory()
    if (!hasSignedOut()) dispatch(setCanFetchRecentEpisode(true))
  }

/** Not component state: when Android recreates all screens, that is no new start. */
const hasStarted = moduleState('device', () => false)

/** Shows the offline notice if the user request timed out at startup. Not after a later sign-in, which has just proved the connection. */
function useForcedOfflineNotice(isForcedOffline: boolean) {
  const dispatch = useAppDispatch()
  const isSignedIn = useAppSelector(state => state.startup.showAuthenticatedNavigationStack)
  const [hasStartTimedOut] = useState(isForcedOffline && isSignedIn && !hasStarted.value)
  useEffect(() => {
    hasStarted.value = true
    if (isAutomation || !hasStartTimedOut) return
    info('[Startup - Offline][Warning] Timed out fetching user but we have a cached user, showing offline modal.')
    logAndSetSessionProperty(OFFLINE_MODAL_SESSION_PROPERTIES.DISPLAYED, {screen: 'startup'})
    dispatch(showNotice('offline'))
  }, [dispatch, hasStartTimedOut])
}

function useForcedOfflinePing(isForcedOffline: boolean) {
  const dispatch = useAppDispatch()
  const pingCheck = useSelectorRef(state => state.config.ping_check)

  useEffect(() => {
    if (!isForcedOffline) return
    const {ipv4, timeout, limit, interval} = pingCheck.current
    const period = interval && interval > 0 ? interval : PING_INTERVAL_MS
    trace(`[Startup - Offline] Starting a ping check at interval of ${period}`)
    const onSuccess = () => dispatch(setForcedOffline(false))
    const timer = setInterval(() => void checkPing({ipv4, timeout, limit, onSuccess}), period)
    return () => clearInterval(timer)
  }, [dispatch, isForcedOffline, pingCheck])
}

function useOutsideServicesRefresh(isOnline: boolean) {
  const hasCachedUser = useAppSelector(state => state.startup.hasCachedUser)
  useNonInitialEffect(() => {
    if (!isOnline || !hasCachedUser) return
    trace('[Startup - Online] Refresh Third Party Data')
    void refreshThirdPartyData()
  }, [isOnline, hasCachedUser])
}

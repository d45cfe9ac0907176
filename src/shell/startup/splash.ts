import {getAsyncCustomerData} from '#/accounts/session/customer'
import {defaultConfig} from '#/core/config/defaults'
import {checkAndHandleAmplitudeConsent} from '#/core/consent/consent'
import {deviceInfo} from '#/core/deviceInfo'
import {AMPLITUDE_API_KEY} from '#/core/env'
import {error, errorText, trace, warn} from '#/core/logger/logger'
import {endStartupTrace, startStartupTrace} from '#/core/logger/spans'
import {CONFIG_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem} from '#/core/storage/storage'
import {timeout} from '#/core/timeout'
import {EVENTS} from '#/data/analytics/events'
import {setUserIdentifierForBranch} from '#/data/analytics/identity'
import {trackAndUpdateVersion, trackEvent} from '#/data/analytics/track'
import {loadCache} from '#/data/api/dynamicContent'
import {applyConfig, getUsableConfig} from '#/data/config/remoteConfig'
import {recallFeatureFlags} from '#/data/featureFlags'
import {getUserId, loadCurrentUser} from '#/data/session/currentUser'
import {fetchCurrentUserTestNetworkSpeed, INVALID_ACCESS_TOKEN, NOT_AUTHENTICATED} from '#/data/session/freshUser'
import {setShowAuthenticatedNavigationStack} from '#/data/store/actions/startup'
import type {AppThunk} from '#/data/store/rootReducer'
import type {ConfigState} from '#/data/store/slices/config'
import {setForcedOffline} from '#/data/store/slices/netInfo'
import {setHasCachedUser, setIsSplashComplete} from '#/data/store/slices/startup'
import {setRegionModes} from '#/data/store/slices/wordmark'
import {readAsyncRegionInfo} from '#/home/wordmarks/regionInfo'
import {analytics} from '#/platform/analytics/analytics'
import {network} from '#/platform/network/network'
import {DeviceIdPlugin} from './deviceIdPlugin'

const NETWORK_CHECK_TIMEOUT_MS = 3000

/** Network timeout for startup and for the first customer record. */
export const networkCheckTimeout = (configured: unknown) => Number.parseInt(String(configured ?? NETWORK_CHECK_TIMEOUT_MS), 10)

/**
 * Restores stored data, starts analytics, and decides between the signed-in and signed-out screens.
 * `prepareTree` preloads the likely ones early, and is awaited, so that no blank page follows the splash.
 */
export const splashStartup =
  (prepareTree: (isSignedIn: boolean) => Promise<void>): AppThunk<Promise<void>> =>
  async dispatch => {
    startStartupTrace(Date.now())
    trace('[Startup - Splash] Initialized, device info:')
    trace(JSON.stringify(deviceInfo, null, 2))

    const pending: Promise<unknown>[] = []
    /** For steps that the first screen waits for, but can do without. */
    const prepare = (step: Promise<unknown>) => pending.push(step.catch(failure => error('splashStartup', {error: errorText(failure)})))
    prepare(loadCache())

    // Started first, because secure storage is the slowest to read.
    const restoredUser = fetchUserStatusOffline()
    const config = await initializeConfigOffline()
    dispatch(applyConfig(config))
    dispatch(setRegionModes(await initializeRegionInfoOffline()))

    const cachedUser = await restoredUser
    const hasCachedUser = Boolean(cachedUser)
    if (hasCachedUser) prepare(recallFeatureFlags())
    const timeoutValue = networkCheckTimeout(config.network_check_timeout_ms)
    prepare(timeout({callback: () => prepareTree(hasCachedUser), timeoutValue, name: 'prepareTree'}))
    dispatch(setHasCachedUser(hasCachedUser))
    if (cachedUser?.username) prepare(dispatch(getAsyncCustomerData(cachedUser.username)))
    prepare(initializeAmplitude(config.analytics.amplitude_api_key || AMPLITUDE_API_KEY, hasCachedUser))

    await dispatch(decideOnInitialScreen(timeoutValue, hasCachedUser))
    await Promise.all(pending)

    trace('[Startup - Splash] Splash complete, starting app...')
    dispatch(setIsSplashComplete(true))
    endStartupTrace()
  }

/** The configuration stored by the last run, merged over the built-in one. */
async function initializeConfigOffline(): Promise<ConfigState> {
  trace('[Startup - Splash][Config] Initialize')
  const stored = await getAsyncStorageItem(CONFIG_KEY, {})
  trace('[Startup - Splash][Config] rehydrate successful')
  return {...defaultConfig, ...getUsableConfig(stored), fetchedRemoteConfig: false}
}

async function initializeRegionInfoOffline() {
  trace('[Startup - Splash][RegionInfo] Initialize')
  const regionInfo = await readAsyncRegionInfo()
  trace('[Startup - Splash][RegionInfo] rehydrate successful')
  return regionInfo
}

async function fetchUserStatusOffline() {
  trace('[Startup - Splash][UserStatus] Fetch user status')
  const user = await loadCurrentUser()
  trace(`[Startup - Splash][UserStatus] Fetch user status complete: ${user ? 'user is logged in' : 'user is not logged in'}`)
  return user ?? null
}

const decideOnInitialScreen =
  (networkTimeoutMs: number, hasCachedUser: boolean): AppThunk<Promise<void>> =>
  async dispatch => {
    // Run both requests in parallel, so that a slow network delays startup only once.
    const answer = dispatch(fetchCurrentUserTestNetworkSpeed(networkTimeoutMs))
    const {isConnected, isInternetReachable} = await network.fetchState()

    if (!isConnected || !isInternetReachable) {
      if (hasCachedUser) {
        trace('[Startup - Splash][User] We are offline but we have a cached user. Navigating to the home screen.')
        dispatch(setShowAuthenticatedNavigationStack(true))
      } else {
        warn('[Startup - Splash][User] We are offline and we have no cached user. Navigating to login screen.', {
          note: 'Low levels of this warning are normal, but the app is unusable in this state.',
        })
      }
      return
    }

    trace(`[Startup - Splash][User] Fetching user with timeout (ms): ${networkTimeoutMs}`)
    const winner = await answer
    trace('[Startup - Splash][User] Fetching user with timeout complete')

    if (winner === INVALID_ACCESS_TOKEN || winner === NOT_AUTHENTICATED) {
      warn('[Startup - Splash][User] Cognito rejected our access token. Navigating to login screen.', {
        note: 'Low levels of this warning are normal. It indicates a user was sent to the login screen on cold start.',
      })
      dispatch(setHasCachedUser(false))
      return
    }
    if (winner && typeof winner === 'object') {
      trace('[Startup - Splash][User] Successfully fetched user from Cognito. Navigating to home screen.')
      dispatch(setShowAuthenticatedNavigationStack(true))
      return
    }

    // A timeout, another error or no result: treat the connection as offline.
    if (!winner) trace('[Startup - Splash][User] Unexpected null promiseRaceWinner result. Treating this as a timeout.')
    dispatch(setForcedOffline(true))
    if (hasCachedUser) {
      trace('[Startup - Splash][User] Timeout when fetching user, but we have a cached user. Forcing offline mode and navigating to the home screen.')
      dispatch(setShowAuthenticatedNavigationStack(true))
    } else {
      warn('[Startup - Splash][User] Timeout when fetching user and we have no cached user. Forcing offline mode and navigating to login screen.', {
        note: 'Low levels of this warning are normal, but the app is unusable in this state.',
      })
    }
  }

/** Never rejects: analytics must not block startup. */
async function initializeAmplitude(apiKey: string, identifyCachedUser = true) {
  const userId = identifyCachedUser ? getUserId() : null
  try {
    await analytics.add(DeviceIdPlugin)
    await analytics.init(apiKey, userId, {trackingOptions: {appSetId: true, idfv: true}})
    await checkAndHandleAmplitudeConsent()
    setUserIdentifierForBranch(userId, analytics.getDeviceId())
    await trackAndUpdateVersion()
    trackEvent(EVENTS.APPLICATION_INITIALIZED)
  } catch (failure) {
    error(`[Startup - Splash][Amplitude] Failed to initialize Amplitude: ${errorText(failure)}`)
  }
}

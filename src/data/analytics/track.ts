import {deviceInfo} from '#/core/deviceInfo'
import {errorText, trace, warn} from '#/core/logger/logger'
import {VERSION_NAME} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {
  SCREEN_AUTH_LANDING,
  SCREEN_AUTH_SIGNIN,
  SCREEN_AUTH_SIGNIN_EMAIL,
  SCREEN_AUTH_SIGNIN_OPTIONS,
  SCREEN_BROWSE,
  SCREEN_EPISODE,
  SCREEN_HERO_VIDEO_PLAYER,
  SCREEN_HOME,
  SCREEN_LIBRARY_DOWNLOADS,
  SCREEN_LIBRARY_MY_SHOWS,
  SCREEN_SEARCH,
  SCREEN_SEARCH_COLLECTION,
  SCREEN_SETTINGS_AD_CONSENT,
  SCREEN_SETTINGS_DELETE_ACCOUNT,
  SCREEN_SETTINGS_LISTENING_STATS,
  SCREEN_SETTINGS_MAIN,
  SCREEN_SETTINGS_MY_ACCOUNT,
  SCREEN_SHOW,
  SCREEN_SIGNUP_BROWSE_BY_POPULARITY,
  SCREEN_SIGNUP_EMAIL,
  SCREEN_SIGNUP_NAME,
} from '#/data/screens'
import {analytics} from '#/platform/analytics/analytics'
import {marketing} from '#/platform/marketing/marketing'
import type {Memory} from '#/platform/phone/contract'
import {phone} from '#/platform/phone/phone'
import {ANALYTICS_ITEM_SELECTED_VALUES, ANALYTICS_SCREEN_NAMES, EVENTS, type EventName} from './events'
import {getDefaultProps, type QueryIdType} from './origin'

export type EventProperties = Record<string, unknown>

const MARKETING_FORWARDED_EVENTS: string[] = [EVENTS.HOME_LOADED, EVENTS.PLAYER_ONLOAD]

/** The properties of each screen's event "Screen-Viewed". Null: the screen sends the event itself, with more properties, or there is none. */
const SCREEN_VIEWED_MAP = {
  [SCREEN_AUTH_LANDING]: {screen_name: 'Welcome'},
  [SCREEN_AUTH_SIGNIN_OPTIONS]: {screen_name: 'Login or Signup'},
  [SCREEN_AUTH_SIGNIN_EMAIL]: {screen_name: 'Email'},
  [SCREEN_AUTH_SIGNIN]: {screen_name: 'Password'},
  [SCREEN_SIGNUP_NAME]: {screen_name: 'Create Name'},
  [SCREEN_SIGNUP_EMAIL]: {screen_name: 'Create Password'},
  [SCREEN_SIGNUP_BROWSE_BY_POPULARITY]: {screen_name: 'Pick Your Shows'},
  [SCREEN_HOME]: {screen_name: 'Home'},
  [SCREEN_LIBRARY_MY_SHOWS]: {screen_name: 'My Library', tab_view: 'My Shows'},
  [SCREEN_LIBRARY_DOWNLOADS]: {screen_name: 'My Library', tab_view: 'Downloads'},
  [SCREEN_SEARCH]: {screen_name: 'Search'},
  [SCREEN_SETTINGS_MAIN]: {screen_name: 'Settings'},
  [SCREEN_SETTINGS_MY_ACCOUNT]: {screen_name: 'My Account'},
  [SCREEN_SETTINGS_LISTENING_STATS]: {screen_name: 'Listening Stats'},
  [SCREEN_SETTINGS_AD_CONSENT]: {screen_name: 'Ad Consent'},
  [SCREEN_SETTINGS_DELETE_ACCOUNT]: {screen_name: 'Delete Account'},
  [SCREEN_BROWSE]: {screen_name: 'All Podcasts'},
  [SCREEN_SHOW]: null,
  [SCREEN_EPISODE]: null,
  [SCREEN_SEARCH_COLLECTION]: null,
  [SCREEN_HERO_VIDEO_PLAYER]: null,
} satisfies Record<string, EventProperties | null>
export type TrackedScreen = keyof typeof SCREEN_VIEWED_MAP

const getMemoryProperties = (memory: Memory | null): EventProperties => ({
  memory_app_used_MB: memory?.appUsed,
  memory_system_total_MB: memory?.systemTotal,
  memory_system_free_MB: memory?.systemFree,
  memory_system_used_MB: memory?.systemUsed,
})

function valueText(value: unknown): string {
  if (value === null || value === undefined) return ''
  if (Array.isArray(value)) return value.map(valueText).join(',')
  return typeof value === 'object' ? JSON.stringify(value) : String(value)
}

function forwardToMarketing(eventName: string, properties: Record<string, string>) {
  try {
    marketing.logCustomEvent(eventName, properties)
    trace(`logBrazeEvent:: logged via SDK - ${eventName}`)
  } catch (failure) {
    warn('logBrazeEvent:: unable to log custom event', {error: errorText(failure)})
  }
}

/** Resolves once the event has been passed to the SDK. Never rejects. */
export async function sendEvent(eventName: string, properties: EventProperties = {}, queryIdType?: QueryIdType) {
  try {
    // The defaults override the caller's properties, even when they are empty.
    const merged = {...properties, ...getDefaultProps(eventName, queryIdType), ...getMemoryProperties(await phone.memory())}
    const texts: Record<string, string> = {}
    for (const [name, value] of Object.entries(merged)) if (value !== null && value !== undefined && value !== '') texts[name] = valueText(value)
    analytics.track(eventName, texts)
    if (MARKETING_FORWARDED_EVENTS.includes(eventName)) forwardToMarketing(eventName, texts)
  } catch (failure) {
    warn('trackEvent', {error: errorText(failure)})
  }
}

/** Fire-and-forget: a failure is only logged. */
export function trackEvent(eventName: EventName | undefined, properties: EventProperties = {}, queryIdType?: QueryIdType): void {
  if (eventName) void sendEvent(eventName, properties, queryIdType)
}

export function trackEvents(events: {eventName: EventName; props?: EventProperties; includeQueryID?: QueryIdType}[]) {
  for (const {eventName, props, includeQueryID} of events) trackEvent(eventName, props, includeQueryID)
}

export function trackScreenViewedEvent(routeName: string) {
  const properties = (SCREEN_VIEWED_MAP as Record<string, EventProperties | null>)[routeName]
  if (properties) trackEvent(EVENTS.SCREEN_VIEWED, properties)
}

export function trackShareButton(properties?: EventProperties) {
  trackEvent(EVENTS.ITEM_SELECTED, {object_label: 'Share', object_type: ANALYTICS_ITEM_SELECTED_VALUES.ICON, ...properties})
}

export function trackPlaybackControls(skipTime: string, skipType: string) {
  trackEvent(EVENTS.ITEM_SELECTED, {
    object_label: 'Playback Skip',
    object_type: ANALYTICS_ITEM_SELECTED_VALUES.ICON,
    screen_name: ANALYTICS_SCREEN_NAMES.PLAYER,
    skip_time: skipTime,
    skip_type: skipType,
  })
}

export function chromecastAnalytic(feature: string, connectionStatus: unknown) {
  trackEvent(EVENTS.CAST_ITEM_SELECTED, {screen_name: 'Cast Menu', feature, cast_state: connectionStatus, cast_type: 'chromecast'})
}

export function airplayAnalytic(feature: string, connectionStatus: unknown) {
  trackEvent(EVENTS.CAST_ITEM_SELECTED, {screen_name: 'AirPlay Picker', feature, cast_state: connectionStatus, cast_type: 'airplay'})
}

export function trackDiscoveryTile(label: string, index: number) {
  trackEvent(EVENTS.ITEM_SELECTED, {screen_name: 'Search', object_type: 'card', collection_label: label, collection_order: index + 1})
}

/** Tracks the first start after an installation or upgrade. */
export async function trackAndUpdateVersion(): Promise<typeof EVENTS.INSTALL | typeof EVENTS.UPGRADE | null> {
  const storedVersion = await getAsyncStorageItem<string>(VERSION_NAME)
  const {appVersion} = deviceInfo
  const eventName = storedVersion === appVersion ? null : storedVersion ? EVENTS.UPGRADE : EVENTS.INSTALL
  if (eventName) trackEvent(eventName)
  void setAsyncStorageItem(VERSION_NAME, appVersion)
  return eventName
}

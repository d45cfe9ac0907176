import {CONFIG_STORE_KEY_VERSION, DOWNLOADS_ASYNC_STORAGE_VERSION, REGIONINFO_STORE_KEY_VERSION, SEARCH_HISTORY_ASYNC_STORAGE_VERSION} from '../env'

/** The store takes no other keys, and only this file makes them: each says whose its entry is. */
export type StoredKey = string & {readonly 'is declared in core/storage/keys.ts': true}

const forgotten: StoredKey[] = []
/** What goes with the listener. */
export const userKeys: readonly StoredKey[] = forgotten

/** The entry is gone when somebody else uses the phone. */
function clearedOnSignOut<Key extends string>(key: Key): Key & StoredKey {
  forgotten.push(key as Key & StoredKey)
  return key as Key & StoredKey
}
/** The entry waits until its listener is back: `keyOf` adds the id, so that nobody else finds it. */
const keptPerUser = (beginning: string) => beginning as StoredKey
/** The entry stays, whoever listens. */
const keptOnDevice = (key: string) => key as StoredKey

/** The key of one entry of several that begin alike. */
export const keyOf = (beginning: StoredKey, ...rest: string[]) => [beginning, ...rest].join('') as StoredKey

export const CUSTOMER_DATA_KEY = keptPerUser('customerdatacache')
export const LISTENING_HISTORY_KEY = keptPerUser('listeningHistoryQueue')

export const MOST_RECENT_HISTORY_KEY = clearedOnSignOut('mostRecentHistory')
export const MOST_RECENT_HISTORY_KIDS_KEY = clearedOnSignOut('mostRecentHistory_kids')

/** The episode that the listener plays on a cast receiver. */
export const CAST_EPISODE_KEY = clearedOnSignOut('castEpisode')

export const CONFIG_KEY = keptOnDevice(`v${CONFIG_STORE_KEY_VERSION}_config`)
export const REGIONINFO_KEY = keptOnDevice(`v${REGIONINFO_STORE_KEY_VERSION}_regionInfo`)
/** Rows that the server made for this listener. */
export const DYNAMIC_CONTENT_KEY = clearedOnSignOut('DYNAMIC_CONTENT')

/** The promotions that this listener was shown last, which Home has at once. */
export const CONTENT_CARDS_KEY = clearedOnSignOut('contentCards')

/** What was switched on for this listener when the server last told: a car is often entered without a network. */
export const FEATURE_FLAGS_KEY = clearedOnSignOut('featureFlags')

// Prefix, user id and the suffix of the app mode make a search-history key.
export const SEARCH_HISTORY_PREFIX_KEY = keptPerUser(`v${SEARCH_HISTORY_ASYNC_STORAGE_VERSION}_search_history_`)
export const SEARCH_HISTORY_DEFAULT_SUFFIX_KEY = ''
export const SEARCH_HISTORY_KIDS_SUFFIX_KEY = 'kids'

// Followed by the user's `sub` attribute
export const SETTINGS_CACHE_KEY = keptPerUser('settingscache')
export const SORT_SETTINGS_KEY = keptOnDevice('sort_settings')
export const SELECTEDWORDMARK_KEY = clearedOnSignOut('selectedWordmark')

// Followed by a show id; plain text, not JSON
export const EXTRAS_VIEW_PREFIX_KEY = keptOnDevice('elvk-')

// The signed-in user lies in the protected store under this key. A copy found in the ordinary one is removed.
export const CACHED_USER_KEY = clearedOnSignOut('brimolaCachedUser')
export const HAS_SIGNED_IN = clearedOnSignOut('hasSignedIn')
export const VERSION_NAME = keptOnDevice('versionName')
export const PLAYBACK_SPEED_KEY = keptOnDevice('playbackSpeed')
/** Tells the one who signs in next how it was done last. */
export const LAST_LOGIN_KEY = keptOnDevice('lastLoginMessage')
export const HAS_SHOWN_FIRST_TIME_DOWNLOAD_MODAL = keptOnDevice('hasShownFirstTimeDownloadModal')
export const DISPLAY_ANDROID_AUTO_MODAL_ASYNC_KEY = keptOnDevice('DISPLAY_ANDROID_AUTO_MODAL')

export const CURATED_MIX_STORAGE = 'curatedMixStorage'
export const curatedMixStorageKey = (username: string) => keptPerUser(`${username} - ${CURATED_MIX_STORAGE}`)

/** Stands while all downloads are being deleted. */
export const DELETING_DOWNLOADS = keptOnDevice('deletingDownloads')
/** Each downloaded episode has a record, which serves all listeners of the device. */
export const DOWNLOADS_PREFIX_KEY = keptOnDevice(`${DOWNLOADS_ASYNC_STORAGE_VERSION}/`)

/** Texts that mark a stored entry as the application's own: the removal of all downloads spares every key that contains one of them. */
export const getAllAsyncKeys = (): string[] => [
  CUSTOMER_DATA_KEY,
  LISTENING_HISTORY_KEY,
  MOST_RECENT_HISTORY_KEY,
  MOST_RECENT_HISTORY_KIDS_KEY,
  CONFIG_KEY,
  SEARCH_HISTORY_PREFIX_KEY,
  SETTINGS_CACHE_KEY,
  SORT_SETTINGS_KEY,
  SELECTEDWORDMARK_KEY,
  EXTRAS_VIEW_PREFIX_KEY,
  CACHED_USER_KEY,
  '@MemoryStorage',
  HAS_SIGNED_IN,
  VERSION_NAME,
  PLAYBACK_SPEED_KEY,
  LAST_LOGIN_KEY,
  DISPLAY_ANDROID_AUTO_MODAL_ASYNC_KEY,
]

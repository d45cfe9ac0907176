import {CONFIG_STORE_KEY_VERSION, DOWNLOADS_ASYNC_STORAGE_VERSION, REGIONINFO_STORE_KEY_VERSION, SEARCH_HISTORY_ASYNC_STORAGE_VERSION} from '../env'

/** The only keys that the storage accepts. All are created in this file, with a function that says what happens to the value on sign-out. */
export type StoredKey = string & {readonly 'is declared in core/storage/keys.ts': true}

/** What a sign-out removes, and what it sets to null. */
export const userKeys = {removed: [] as StoredKey[], setToNull: [] as StoredKey[]}

/** The value is removed on sign-out. */
function clearedOnSignOut<Key extends string>(key: Key): Key & StoredKey {
  userKeys.removed.push(key as Key & StoredKey)
  return key as Key & StoredKey
}
/** The value is null after a sign-out. */
function nullAfterSignOut(key: string): StoredKey {
  userKeys.setToNull.push(key as StoredKey)
  return key as StoredKey
}
const perUserParts: string[] = []
/** The value stays until the same user signs in again. The key also contains the user's id, so that no other user reads it. `keyOf` adds it. */
function keptPerUser(part: string): StoredKey {
  perUserParts.push(part)
  return part as StoredKey
}
/** The value stays, and all users of the device share it. */
const keptOnDevice = (key: string) => key as StoredKey

/** Adds an id to a key prefix. */
export const keyOf = (prefix: StoredKey, ...rest: string[]) => [prefix, ...rest].join('') as StoredKey

/** For logs: the key without the user's id. */
export const getLoggedName = (key: StoredKey): string => perUserParts.find(part => key.includes(part)) ?? key

export const CUSTOMER_DATA_KEY = keptPerUser('customerdatacache')
export const LISTENING_HISTORY_KEY = keptPerUser('listeningHistoryQueue')

export const MOST_RECENT_HISTORY_KEY = clearedOnSignOut('mostRecentHistory')
export const MOST_RECENT_HISTORY_KIDS_KEY = clearedOnSignOut('mostRecentHistory_kids')

/** The episode that the user plays on a cast receiver, from versions that did not mark it there. */
export const CAST_EPISODE_KEY = clearedOnSignOut('castEpisode')
/** The last position saved on this device, and whether it came from a cast receiver. */
export const LAST_SAVE_KEY = clearedOnSignOut('castPlace')

export const CONFIG_KEY = keptOnDevice(`v${CONFIG_STORE_KEY_VERSION}_config`)
export const REGIONINFO_KEY = keptOnDevice(`v${REGIONINFO_STORE_KEY_VERSION}_regionInfo`)
/** Rows that the server has personalized for this user. */
export const DYNAMIC_CONTENT_KEY = clearedOnSignOut('DYNAMIC_CONTENT')

/** The promotions that this user saw last, so that Home can render them at once. */
export const CONTENT_CARDS_KEY = clearedOnSignOut('contentCards')

/** This user's feature flags from the last response. Cars need them at startup, often without a network. */
export const FEATURE_FLAGS_KEY = clearedOnSignOut('featureFlags')

// A search-history key consists of the prefix, the user id and the suffix of the app mode.
export const SEARCH_HISTORY_PREFIX_KEY = keptPerUser(`v${SEARCH_HISTORY_ASYNC_STORAGE_VERSION}_search_history_`)
export const SEARCH_HISTORY_DEFAULT_SUFFIX_KEY = ''
export const SEARCH_HISTORY_KIDS_SUFFIX_KEY = 'kids'

// Followed by the user's `sub` attribute
export const SETTINGS_CACHE_KEY = keptPerUser('settingscache')
export const SORT_SETTINGS_KEY = keptOnDevice('sort_settings')
export const SELECTEDWORDMARK_KEY = nullAfterSignOut('selectedWordmark')
export const PREVIOUSWORDMARK_KEY = nullAfterSignOut('previousWordmark')

// Followed by a show id; plain text, not JSON
export const EXTRAS_VIEW_PREFIX_KEY = keptOnDevice('elvk-')

// The signed-in user is in secure storage under this key. A copy in the ordinary storage is removed.
export const CACHED_USER_KEY = clearedOnSignOut('brimolaCachedUser')
export const HAS_SIGNED_IN = clearedOnSignOut('hasSignedIn')
export const VERSION_NAME = keptOnDevice('versionName')
export const PLAYBACK_SPEED_KEY = keptOnDevice('playbackSpeed')
/** How the last user signed in, which the sign-in screen shows as a reminder. */
export const LAST_LOGIN_KEY = keptOnDevice('lastLoginMessage')
export const HAS_SHOWN_FIRST_TIME_DOWNLOAD_MODAL = keptOnDevice('hasShownFirstTimeDownloadModal')
export const DISPLAY_ANDROID_AUTO_MODAL_ASYNC_KEY = keptOnDevice('DISPLAY_ANDROID_AUTO_MODAL')

const CURATED_MIX_STORAGE = keptPerUser(' - curatedMixStorage')
export const curatedMixStorageKey = (username: string) => `${username}${CURATED_MIX_STORAGE}` as StoredKey

/** Set while all downloads are being deleted. */
export const DELETING_DOWNLOADS = keptOnDevice('deletingDownloads')
/** One record per downloaded episode, shared by all users of the device. */
export const DOWNLOADS_PREFIX_KEY = keptOnDevice(`${DOWNLOADS_ASYNC_STORAGE_VERSION}/`)

/** Deleting all downloads keeps every stored key that contains one of these texts. */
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
  PREVIOUSWORDMARK_KEY,
  EXTRAS_VIEW_PREFIX_KEY,
  CACHED_USER_KEY,
  '@MemoryStorage',
  HAS_SIGNED_IN,
  VERSION_NAME,
  PLAYBACK_SPEED_KEY,
  LAST_LOGIN_KEY,
  DISPLAY_ANDROID_AUTO_MODAL_ASYNC_KEY,
]

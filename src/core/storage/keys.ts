import {CONFIG_STORE_KEY_VERSION, REGIONINFO_STORE_KEY_VERSION, SEARCH_HISTORY_ASYNC_STORAGE_VERSION} from '../env'

// Followed by the user id
export const CUSTOMER_DATA_KEY = 'customerdatacache'
export const LISTENING_HISTORY_KEY = 'listeningHistoryQueue'

export const MOST_RECENT_HISTORY_KEY = 'mostRecentHistory'
export const MOST_RECENT_HISTORY_KIDS_KEY = 'mostRecentHistory_kids'

export const CONFIG_KEY = `v${CONFIG_STORE_KEY_VERSION}_config`
export const REGIONINFO_KEY = `v${REGIONINFO_STORE_KEY_VERSION}_regionInfo`

// Prefix, user id and the suffix of the app mode make a search-history key.
export const SEARCH_HISTORY_PREFIX_KEY = `v${SEARCH_HISTORY_ASYNC_STORAGE_VERSION}_search_history_`
export const SEARCH_HISTORY_DEFAULT_SUFFIX_KEY = ''
export const SEARCH_HISTORY_KIDS_SUFFIX_KEY = 'kids'

// Followed by the user's `sub` attribute
export const SETTINGS_CACHE_KEY = 'settingscache'
export const SORT_SETTINGS_KEY = 'sort_settings'
export const SELECTEDWORDMARK_KEY = 'selectedWordmark'
export const PREVIOUSWORDMARK_KEY = 'previousWordmark'

// Followed by a show id; plain text, not JSON
export const EXTRAS_VIEW_PREFIX_KEY = 'elvk-'

// The signed-in user lies in the protected store under this key. A copy found in the ordinary one is removed.
export const CACHED_USER_KEY = 'brimolaCachedUser'
export const HAS_SIGNED_IN = 'hasSignedIn'
export const VERSION_NAME = 'versionName'
export const PLAYBACK_SPEED_KEY = 'playbackSpeed'
export const LAST_LOGIN_KEY = 'lastLoginMessage'
export const HAS_SHOWN_FIRST_TIME_DOWNLOAD_MODAL = 'hasShownFirstTimeDownloadModal'

// Preceded by the user name and " - "
export const CURATED_MIX_STORAGE = 'curatedMixStorage'
export const DISPLAY_ANDROID_AUTO_MODAL_ASYNC_KEY = 'DISPLAY_ANDROID_AUTO_MODAL'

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

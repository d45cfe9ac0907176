export const EVENTS = {
  // Application
  APPLICATION_INITIALIZED: 'Application Initialized',
  APPLICATION_FOREGROUND: 'Application Foreground',
  APPLICATION_BACKGROUND: 'Application Background',
  INSTALL: 'Install',
  UPGRADE: 'Upgrade',
  SCREEN_VIEWED: 'Screen-Viewed',
  MODAL_SET: 'Modal-Set',
  MODAL_REMOVE: 'Modal-Remove',
  MODAL_OFFLINE_DISPLAYED: 'Modal-Offline-Displayed',

  // Accounts
  LOGIN_OPTION_SELECTED: 'Login-Option-Selected',
  LOGIN_STARTED: 'Log-In-Started',
  CREATE_ACCOUNT_STARTED: 'Create-Account-Started',
  SUBMITTED_EMAIL_FROM_DELETING_ACCOUNT: 'Submitted-Email-From-Deleting-Account',
  LOGIN_SUBMITTED: 'Log-In-Submitted',
  LOGIN_AUTH_SUCCESS: 'Log-In-Authentication-Success',
  LOGIN_AUTH_FAILURE: 'Log-In-Authentication-Failure',
  LOGIN_FORGOT_PASSWORD: 'Log-In-Forgot-Password',
  CREATE_ACCOUNT_ADD_NAME: 'Create-Account-AddName',
  CREATE_ACCOUNT_SUBMITTED: 'Create-Account-Submitted',
  CREATE_ACCOUNT_FAILURE: 'Create-Account-Failure',
  CREATE_ACCOUNT_SUCCESS: 'Create-Account-Success',
  CREATE_ACCOUNT_EMAIL_CONFIRMATION: 'Create-Account-Email-Confirmation',
  LOGOUT: 'Log-Out',

  // Home and browsing
  HOME_LOADING: 'Home-Loading',
  HOME_LOADED: 'Home-Loaded',
  HOME_SHELF_DEPTH: 'Home-Shelf-Depth',
  HOME_ITEM_SELECTED: 'Home-Item-Selected',
  WORDMARK_SELECTOR_UPDATED: 'Wordmark-Selector-Updated',
  WORDMARK_SELECTOR_WORDMARK_CTA: 'Wordmark-Selector-Workmark-CTA',
  CONTENT_SORT_SELECTED: 'Content-Sort-Selected',
  CONTENT_FILTER_SORT_SELECTED: 'Content-Filter-Sort-Selected',
  CONTENT_ITEM_SELECTED: 'Content-Item-Selected',

  // Shows, episodes and following
  SHOW_LOADED: 'Show-Loaded',
  SHOW_EPISODES: 'Show-Episodes',
  SHOW_EXTRAS: 'Show-Extras',
  SHOW_CURATEDMIX: 'Show-Curatedmix',
  SHOW_EPISODE_DETAILS: 'Show-Episode-Details',
  SHOW_INFO: 'Show-Info',
  SHOW_INFO_SERIES_READ_MORE: 'Show-Info-Series-Read-More',
  SHOW_INFO_HOST_READ_MORE: 'Show-Info-Host-Read-More',
  SHOW_INFO_HOST_SOCIAL_PLATFORM: 'Show-Info-Host-Social-Platform',
  SHOW_MORE: 'Show-More',
  SHOW_SEASON_DRAWER_OPEN: 'Show-Season-Drawer-Open',
  SHOW_SEASON_DRAWER_SELECT: 'Show-Season-Drawer-Select',
  SHOW_SEASON_DRAWER_CLOSE: 'Show-Season-Drawer-Close',
  SHOW_CURATEDMIX_DRAWER_OPEN: 'Show-Curatedmix-Drawer-Open',
  SHOW_CURATEDMIX_DRAWER_SELECT: 'Show-Curatedmix-Drawer-Select',
  SHOW_CURATEDMIX_DRAWER_CLOSE: 'Show-Curatedmix-Drawer-Close',
  SHOW_SELECTED: 'Show-Selected',
  FAVORITE_FAVORITE: 'Favorite - Favorite',
  FAVORITE_UNFAVORITE: 'Favorite - Unfavorite',
  SHARE_OPEN: 'Share-Open',

  // Search
  SEARCH_QUERY: 'Search-Query',
  SEARCH_RESULTS: 'Search-Results',
  SEARCH_SHOWS: 'Search-Shows',
  SEARCH_EPISODES: 'Search-Episodes',
  SEARCH_RESULTS_SELECTED: 'Search-Results-Selected',
  SEARCH_RECENT: 'Search-Recent',

  // Player
  PLAYER_ONLOAD: 'Player-Onload',
  PLAYER_PLAY: 'Player-Play',
  PLAYER_PLAY_AD_SUPPORTED: 'Player-Play-Ad-Supported',
  PLAYER_PAUSE: 'Player-Pause',
  PLAYER_FAST_FORWARD: 'Player-Fast-forward',
  PLAYER_REWIND: 'Player-Rewind',
  PLAYER_SCRUBSTART: 'Player-ScrubStart',
  PLAYER_SCRUBEND: 'Player-ScrubEnd',
  PLAYER_PLAYING: 'Player-Playing',
  PLAYER_HEARTBEAT_DECILES: 'Player-Heartbeat-Deciles',
  PLAYER_END: 'Player-End',
  ENGAGED_LISTEN: 'Engaged-Listen',

  // Casting and car
  CAST_ITEM_SELECTED: 'Cast-Item-Selected',
  CARPLAY_LOADING: 'CarPlay-Loading',
  CARPLAY_LOADED: 'CarPlay-Loaded',
  ANDROID_AUTO_LOADING: 'Android-Auto-Loading',
  ANDROID_AUTO_LOADED: 'Android-Auto-Loaded',

  // Controls
  ITEM_SELECTED: 'Item-Selected',
} as const
export type EventName = (typeof EVENTS)[keyof typeof EVENTS]

// User properties
export const ATTRIBUTES = {
  FIRST_NAME: 'first_name',
  LAST_NAME: 'last_name',
  EMAIL: 'email',
  FAVORITE_SHOWS: 'favorite_shows',
  NOTIFICATION_NEW_EPISODE: 'notification_new_episode',
  THIRD_PARTY_EMAIL_CONFIRMED: '3P-Email-Confirmed',
  APP_MODE: 'app_mode',
  LAST_SERIES_ID: 'last_series_id',
  LAST_SERIES_TITLE: 'last_series_title',
} as const

/** Values of `object_type`. */
export const ANALYTICS_ITEM_SELECTED_VALUES = {
  BUTTON: 'button',
  ICON: 'icon',
  TEXT_LINK: 'text link',
  RADIO_BUTTON: 'radio button',
  TOGGLE: 'toggle',
} as const

/** Values of `screen_name` that controls send. */
export const ANALYTICS_SCREEN_NAMES = {
  SETTINGS: 'Settings',
  SERIES: 'Series',
  EPISODE_DETAILS: 'Episode Details',
  PLAYER: 'Player',
  PLAYER_MORE_DETAILS: 'Player More Details',
} as const

// Names of the screens that report "Screen-Viewed" themselves
export const SCREEN_VIEWED_PLAYER = 'Player'
export const SCREEN_VIEWED_PLAYER_MORE_DETAILS = 'Player More Details'
export const SCREEN_VIEWED_EPISODE_DETAILS = 'Episode Details'
export const SCREEN_VIEWED_SERIES = 'Series'

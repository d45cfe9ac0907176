import type {AccountSetting} from '#/data/content/records'
import type {ActionsOf} from './ActionsOf'

export const SETTINGS_SET_ACCOUNT_SETTINGS = 'SETTINGS_SET_ACCOUNT_SETTINGS'
export const SETTINGS_SET_USER = 'SETTINGS_SET_USER'

/** Settings that each device has for itself. A response of the server doesn't change them. */
export type DeviceSettings = Pick<AccountSetting, 'downloadsAllowWiFiOnly' | 'downloadsDeletePlayedEpisodes' | 'downloadsNewEpisodes'> & {
  isAtmosEnabled?: boolean
  isVideoEnabled?: boolean
  videoWifiOnly?: boolean
  audioOnlyDownload?: boolean
  /** When automatic downloads were last switched on or off, in milliseconds. */
  toggleDate?: number
  /** When the app last checked for new episodes, in milliseconds. */
  appLastTime?: number
  /** New episodes that were found but are not downloaded yet. */
  newReleases?: readonly string[]
  hasShownAtmosWarning?: {data: boolean}
}

/** Settings that the server stores for all of the user's devices. */
export type SharedSettings = Omit<AccountSetting, keyof DeviceSettings>

/** Any field may be missing, because a new record replaces the previous one completely. */
export type SettingsRecord = SharedSettings &
  DeviceSettings & {
    /** The stored settings have been merged with the server's since the app started. */
    isAsyncComplete?: boolean
    /** Changed settings that the server has not saved yet. */
    unsentKeys?: (keyof SharedSettings)[]
  }

/** Until the stored settings are loaded. Then the defaults of `settingsStore.ts` and of the server apply. */
export const DEFAULT_SETTINGS: SettingsRecord = {
  downloadsAllowWiFiOnly: true,
  downloadsDeletePlayedEpisodes: false,
  downloadsNewEpisodes: false,
  notificationsEnablePushAndroid: true,
  notificationsEnablePushIOS: false,
  notificationsNewsOptIn: true,
  playbackContinuous: true,
  superfan: false,
  isAtmosEnabled: false,
  isAsyncComplete: false,
  adOptOut: false,
  isVideoEnabled: false,
  videoWifiOnly: false,
  audioOnlyDownload: false,
}

/** The user's attributes in the user pool. */
export type UserAttributes = {sub?: string; name?: string; email?: string; birthdate?: string; gender?: string}

export const initialState = {
  settings: DEFAULT_SETTINGS,
  /** Null if no one is signed in. */
  user: {} as UserAttributes | null,
}
export type SettingsState = typeof initialState

export type SettingsAction = ActionsOf<{
  [SETTINGS_SET_ACCOUNT_SETTINGS]: {settings: SettingsRecord}
  [SETTINGS_SET_USER]: {user: UserAttributes | null}
}>

export function settingsReducer(state: SettingsState = initialState, action: SettingsAction): SettingsState {
  switch (action.type) {
    case SETTINGS_SET_ACCOUNT_SETTINGS:
    case SETTINGS_SET_USER:
      return {...state, ...action.payload}
    default:
      return state
  }
}

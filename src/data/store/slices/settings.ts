import type {AccountSetting} from '#/data/content/records'
import type {ActionsOf} from './ActionsOf'

export const SETTINGS_SET_ACCOUNT_SETTINGS = 'SETTINGS_SET_ACCOUNT_SETTINGS'
export const SETTINGS_SET_USER = 'SETTINGS_SET_USER'
export const SETTINGS_RESET = 'SETTINGS_RESET'

/** What each device decides for itself: the server's answer leaves it alone. */
export type DeviceSettings = Pick<AccountSetting, 'downloadsAllowWiFiOnly' | 'downloadsDeletePlayedEpisodes' | 'downloadsNewEpisodes'> & {
  isAtmosEnabled?: boolean
  videoWifiOnly?: boolean
  audioOnlyDownload?: boolean
  /** When automatic downloads were last switched, in milliseconds. */
  toggleDate?: number
  /** When new episodes were last looked for, in milliseconds. */
  appLastTime?: number
  /** Episodes found by then that are not on the device yet. */
  newReleases?: readonly string[]
  hasShownAtmosWarning?: {data: boolean}
}

/** What the server keeps, for all of the listener's devices. */
export type SharedSettings = Omit<AccountSetting, keyof DeviceSettings>

/** A record replaces the former one whole, so any field may be missing. */
export type SettingsRecord = SharedSettings &
  DeviceSettings & {
    /** The device's copy has been read and merged in this run. */
    isAsyncComplete?: boolean
    /** Changes that the server has not taken yet. */
    unsentKeys?: (keyof SharedSettings)[]
  }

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
  videoWifiOnly: false,
  audioOnlyDownload: false,
}

/** What the user pool knows of the listener. */
export type UserAttributes = {sub?: string; name?: string; email?: string; birthdate?: string; gender?: string}

export const initialState = {
  settings: DEFAULT_SETTINGS,
  /** Null when nobody is signed in. */
  user: {} as UserAttributes | null,
}
export type SettingsState = typeof initialState

export type SettingsAction = ActionsOf<{
  [SETTINGS_SET_ACCOUNT_SETTINGS]: {settings: SettingsRecord}
  [SETTINGS_SET_USER]: {user: UserAttributes | null}
  [SETTINGS_RESET]: undefined
}>

export const resetData = () => ({type: SETTINGS_RESET}) as const

export function settingsReducer(state: SettingsState = initialState, action: SettingsAction): SettingsState {
  switch (action.type) {
    case SETTINGS_SET_ACCOUNT_SETTINGS:
    case SETTINGS_SET_USER:
      return {...state, ...action.payload}
    case SETTINGS_RESET:
      return initialState
    default:
      return state
  }
}

import {error, errorText, warn} from '#/core/logger/logger'
import {keyOf, SETTINGS_CACHE_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem, removeAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import type {AccountSetting} from '#/data/content/records'
import {graphqlClient} from '#/data/graphql/client'
import {updateAccountSetting} from '#/data/graphql/documents/mutations'
import {getAccountSetting} from '#/data/graphql/documents/user'
import {getCurrentUser, getUserId, getUserIdSilently} from '#/data/session/currentUser'
import type {AppThunk} from '#/data/store/rootReducer'
import {
  type DeviceSettings,
  SETTINGS_SET_ACCOUNT_SETTINGS,
  SETTINGS_SET_USER,
  type SettingsRecord,
  type SharedSettings,
  type UserAttributes,
} from '#/data/store/slices/settings'
import {runExclusive, runLatest} from '#/platform/async/runExclusive'
import {serverNow} from '#/platform/clock/clock'

// The user's settings are in the store, on the device and, in part, on the server. Always change them with `updateSettings`.

export const asyncSettingsPath = (sub: string) => keyOf(SETTINGS_CACHE_KEY, sub)

/** An early version stored the settings of all users under this key, by mistake. */
const SHARED_RECORD_KEY = keyOf(SETTINGS_CACHE_KEY, '[object Object]')

// ---- Changes

const persistSettings =
  (settings: SettingsRecord): AppThunk =>
  (_dispatch, getState) => {
    const sub = getState().settings.user?.sub
    if (sub) void setAsyncStorageItem(asyncSettingsPath(sub), settings)
  }

export const setAccountSettings =
  (settings: SettingsRecord): AppThunk =>
  dispatch => {
    dispatch({type: SETTINGS_SET_ACCOUNT_SETTINGS, payload: {settings}})
    dispatch(persistSettings(settings))
  }

/** Changes of shared settings must be sent to the server, or its next response would undo them. */
type Change = {settingsToUpdate?: DeviceSettings; shouldNetworkUpdate?: false} | {settingsToUpdate?: SharedSettings; shouldNetworkUpdate: true}

/** Optimistic update: applies and stores the change at once. A failed request is retried when the network returns, and at the next start. */
export const updateSettings =
  ({settingsToUpdate, shouldNetworkUpdate = false}: Change): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const change: SettingsRecord = settingsToUpdate ?? {}
    const keys = Object.keys(change) as (keyof SharedSettings)[]
    if (keys.length === 0) return
    const {settings} = getState().settings
    const record = {...settings, ...change}
    if (!shouldNetworkUpdate) return dispatch(setAccountSettings(record))
    dispatch(setAccountSettings({...record, unsentKeys: [...new Set([...(settings.unsentKeys ?? []), ...keys])]}))
    await dispatch(sendUnsentSettings())
  }

/** The mutex for requests. In parallel, an older change could arrive after a newer one, and a response could undo a change made after its request. */
const mutexOf = (user: UserAttributes | null) => `settings ${user?.sub}`

export const sendUnsentSettings = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const {user} = getState().settings
  await runLatest(mutexOf(user), async () => {
    const {settings, user: latestUser} = getState().settings
    if (latestUser !== user || !settings.unsentKeys?.length) return
    const change: SettingsRecord = Object.fromEntries(settings.unsentKeys.map(key => [key, settings[key]]))
    if (!(await updateAccountSettings(change))) return

    // During the request another user may have signed in, or the same setting may have changed again.
    const {settings: latest, user: userNow} = getState().settings
    if (userNow === user) dispatch(setAccountSettings({...latest, unsentKeys: latest.unsentKeys?.filter(key => latest[key] !== change[key])}))
  })
}

// ---- The server's copy

async function fetchAccountSettings(): Promise<AccountSetting | null> {
  const id = getUserId()
  if (!id) return null
  try {
    const {data} = await graphqlClient.query<{getAccountSetting?: AccountSetting | null}>({
      query: getAccountSetting,
      variables: {id},
      fetchPolicy: 'network-only',
    })
    return data.getAccountSetting ?? null
  } catch (failure) {
    warn('fetchAccountSettings', {error: errorText(failure)})
    return null
  }
}

/** Returns null if the server has not saved the change. */
async function updateAccountSettings(change: SettingsRecord = {}): Promise<AccountSetting | null> {
  const id = getUserId()
  if (!id) return null
  try {
    const {data} = await graphqlClient.mutate<{updateAccountSetting?: AccountSetting | null}>({
      mutation: updateAccountSetting,
      variables: {input: {id, ...change}},
    })
    return data.updateAccountSetting ?? null
  } catch (failure) {
    warn('updateAccountSettings', {error: errorText(failure)})
    return null
  }
}

// ---- Loading

/** Defaults of the settings that each device has for itself. */
const getDeviceDefaults = (): Required<Omit<DeviceSettings, 'isAtmosEnabled'>> => ({
  downloadsAllowWiFiOnly: false,
  downloadsDeletePlayedEpisodes: false,
  downloadsNewEpisodes: null,
  isVideoEnabled: false,
  videoWifiOnly: false,
  audioOnlyDownload: false,
  toggleDate: serverNow(),
  appLastTime: 0,
  newReleases: [],
  hasShownAtmosWarning: {data: false},
})

type Copies = {device: SettingsRecord | null; server: AccountSetting | null; isAtmosCompatible: boolean}

/** Merges both copies. The server overrides the device, except for device settings and unsent changes. */
export function mergeSettings({device, server, isAtmosCompatible}: Copies): SettingsRecord {
  const defaults = getDeviceDefaults()
  const deviceKeys = [...Object.keys(defaults), ...(device?.unsentKeys ?? [])]
  return {
    ...defaults,
    ...(server ?? device),
    ...Object.fromEntries(Object.entries(device ?? {}).filter(([key]) => deviceKeys.includes(key))),
    unsentKeys: device?.unsentKeys,
    isAtmosEnabled: isAtmosCompatible && (device?.isAtmosEnabled ?? true),
  }
}

const changesSince = (before: SettingsRecord, now: SettingsRecord): SettingsRecord =>
  Object.fromEntries(Object.entries(now).filter(([key, value]) => value !== before[key as keyof SettingsRecord]))

/** Sets the owner of the settings in the store. It is a new object each time, so that `initSettings` can tell by its identity whether it is stale. */
const setUser = (): AppThunk<UserAttributes | null> => dispatch => {
  const attributes = getCurrentUser()?.attributes
  const user = attributes ? {...attributes} : null
  dispatch({type: SETTINGS_SET_USER, payload: {user}})
  return user
}

/** Applies the device's copy at once, and the server's when the response arrives. */
export const initSettings =
  ({isAtmosCompatible}: {isAtmosCompatible: boolean}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const userId = getUserIdSilently()
    const sub = getCurrentUser()?.attributes?.sub
    if (!sub) return void dispatch(setUser())
    let loaded = getState().settings.settings
    const apply = (found: SettingsRecord) => {
      const changes = changesSince(loaded, getState().settings.settings) // made by the user during this load
      loaded = {...loaded, ...found}
      dispatch(setAccountSettings({...loaded, ...changes}))
    }
    try {
      const response = fetchAccountSettings()
      const shared = await getAsyncStorageItem<SettingsRecord>(SHARED_RECORD_KEY)
      const device = await getAsyncStorageItem<SettingsRecord>(asyncSettingsPath(sub))
      if (getUserIdSilently() !== userId) return
      // Only after the device's copy has been read, because from now on every change overwrites it.
      const user = dispatch(setUser())
      if (shared) {
        dispatch(setAccountSettings(shared))
        return void removeAsyncStorageItem(SHARED_RECORD_KEY)
      }
      if (device) apply({...mergeSettings({device, server: null, isAtmosCompatible}), isAsyncComplete: false})

      const server = await response
      if (getState().settings.user !== user) return
      apply({...mergeSettings({device, server, isAtmosCompatible}), isAsyncComplete: true})
      if (server) void dispatch(sendUnsentSettings())
    } catch (failure) {
      error('Settings: failed to reconcile settings update', {error: errorText(failure)})
    }
  }

/** Applies what the user has changed on another device since the settings were loaded. */
export const refreshSettings =
  ({isAtmosCompatible}: {isAtmosCompatible: boolean}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const {user, settings} = getState().settings
    if (!settings.isAsyncComplete) return
    await runExclusive(mutexOf(user), async () => {
      const server = await fetchAccountSettings()
      const {user: userNow, settings: device} = getState().settings
      if (server && userNow === user) dispatch(setAccountSettings({...device, ...mergeSettings({device, server, isAtmosCompatible})}))
    })
  }

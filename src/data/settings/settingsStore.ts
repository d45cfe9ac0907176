import {error, errorText, warn} from '#/core/logger/logger'
import {keyOf, SETTINGS_CACHE_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem, removeAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import type {AccountSetting} from '#/data/content/records'
import {graphqlClient} from '#/data/graphql/client'
import {getAccountSetting} from '#/data/graphql/documents/listener'
import {updateAccountSetting} from '#/data/graphql/documents/mutations'
import {getCurrentUser, getUserId, getUserIdSilently} from '#/data/session/currentUser'
import type {AsyncAction} from '#/data/store/rootReducer'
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

// The listener's settings are in the store, on the device and, in part, on the server. Every change goes through `updateSettings`.

export const asyncSettingsPath = (sub: string) => keyOf(SETTINGS_CACHE_KEY, sub)

/** An early version kept one record for everybody, under this mistaken key. */
const SHARED_RECORD_KEY = keyOf(SETTINGS_CACHE_KEY, '[object Object]')

// ---- Changes

const persistSettings =
  (settings: SettingsRecord): AsyncAction<void> =>
  (_dispatch, getState) => {
    const sub = getState().settings.user?.sub
    if (sub) void setAsyncStorageItem(asyncSettingsPath(sub), settings)
  }

export const setAccountSettings =
  (settings: SettingsRecord): AsyncAction<void> =>
  dispatch => {
    dispatch({type: SETTINGS_SET_ACCOUNT_SETTINGS, payload: {settings}})
    dispatch(persistSettings(settings))
  }

/** A change of what the server keeps goes there, or its next answer would undo it. */
type Change = {settingsToUpdate?: DeviceSettings; shouldNetworkUpdate?: false} | {settingsToUpdate?: SharedSettings; shouldNetworkUpdate: true}

/** A change holds at once and on this device. What the server should know and cannot be told now is sent again when the network returns, and at the next start. */
export const updateSettings =
  ({settingsToUpdate, shouldNetworkUpdate = false}: Change): AsyncAction =>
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

/** One request to the server follows the other: an older choice could arrive after a newer one, or an answer undo what was chosen after it. */
const turnOf = (user: UserAttributes | null) => `settings ${user?.sub}`

/** Tells the server what it does not know yet. */
export const sendUnsentSettings = (): AsyncAction => async (dispatch, getState) => {
  const {user} = getState().settings
  await runLatest(turnOf(user), async () => {
    const {settings, user: latestUser} = getState().settings
    if (latestUser !== user || !settings.unsentKeys?.length) return
    const change: SettingsRecord = Object.fromEntries(settings.unsentKeys.map(key => [key, settings[key]]))
    if (!(await updateAccountSettings(change))) return

    // Another listener's settings, or a newer change of the same key, may be in the store by now.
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

/** Gives the server's answer, or null when it has not taken the change. */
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

/** The values that hold until the device has one of its own. */
const deviceSettings = (): Required<Omit<DeviceSettings, 'isAtmosEnabled'>> => ({
  downloadsAllowWiFiOnly: false,
  downloadsDeletePlayedEpisodes: false,
  downloadsNewEpisodes: null,
  videoWifiOnly: false,
  audioOnlyDownload: false,
  toggleDate: serverNow(),
  appLastTime: 0,
  newReleases: [],
  hasShownAtmosWarning: {data: false},
})

type Copies = {device: SettingsRecord | null; server: AccountSetting | null; isAtmosCompatible: boolean}

/** One record of both copies. The server knows best, except in what is this device's affair and in what it has not been told yet. */
export function mergeSettings({device, server, isAtmosCompatible}: Copies): SettingsRecord {
  const defaults = deviceSettings()
  const deviceDecides = [...Object.keys(defaults), ...(device?.unsentKeys ?? [])]
  return {
    ...defaults,
    ...(server ?? device),
    ...Object.fromEntries(Object.entries(device ?? {}).filter(([key]) => deviceDecides.includes(key))),
    unsentKeys: device?.unsentKeys,
    isAtmosEnabled: isAtmosCompatible && (device?.isAtmosEnabled ?? true),
  }
}

const changesSince = (before: SettingsRecord, now: SettingsRecord): SettingsRecord =>
  Object.fromEntries(Object.entries(now).filter(([key, value]) => value !== before[key as keyof SettingsRecord]))

/** Makes the listener the owner of the settings in the store. The record is a new one each time, so that a load can tell whether it is still the last. */
const setUser = (): AsyncAction<UserAttributes | null> => dispatch => {
  const attributes = getCurrentUser()?.attributes
  const user = attributes ? {...attributes} : null
  dispatch({type: SETTINGS_SET_USER, payload: {user}})
  return user
}

/** Puts the device's copy in place at once, and the server's into it when that arrives. */
export const initSettings =
  ({isAtmosCompatible}: {isAtmosCompatible: boolean}): AsyncAction =>
  async (dispatch, getState) => {
    const userId = getUserIdSilently()
    const sub = getCurrentUser()?.attributes?.sub
    if (!sub) return void dispatch(setUser())
    let loaded = getState().settings.settings
    const apply = (found: SettingsRecord) => {
      const changes = changesSince(loaded, getState().settings.settings) // made by the listener while this load was waiting
      loaded = {...loaded, ...found}
      dispatch(setAccountSettings({...loaded, ...changes}))
    }
    try {
      const answer = fetchAccountSettings()
      const shared = await getAsyncStorageItem<SettingsRecord>(SHARED_RECORD_KEY)
      const device = await getAsyncStorageItem<SettingsRecord>(asyncSettingsPath(sub))
      if (getUserIdSilently() !== userId) return
      // Not before the device's copy has been read: from now on every change is written over it.
      const user = dispatch(setUser())
      if (shared) {
        dispatch(setAccountSettings(shared))
        return void removeAsyncStorageItem(SHARED_RECORD_KEY)
      }
      if (device) apply({...mergeSettings({device, server: null, isAtmosCompatible}), isAsyncComplete: false})

      const server = await answer
      if (getState().settings.user !== user) return
      apply({...mergeSettings({device, server, isAtmosCompatible}), isAsyncComplete: true})
      if (server) void dispatch(sendUnsentSettings())
    } catch (failure) {
      error('Settings: failed to reconcile settings update', {error: errorText(failure)})
    }
  }

/** Takes over what the listener has chosen on another device since the settings were loaded. */
export const refreshSettings =
  ({isAtmosCompatible}: {isAtmosCompatible: boolean}): AsyncAction =>
  async (dispatch, getState) => {
    const {user, settings} = getState().settings
    if (!settings.isAsyncComplete) return
    await runExclusive(turnOf(user), async () => {
      const server = await fetchAccountSettings()
      const {user: userNow, settings: device} = getState().settings
      if (server && userNow === user) dispatch(setAccountSettings({...device, ...mergeSettings({device, server, isAtmosCompatible})}))
    })
  }

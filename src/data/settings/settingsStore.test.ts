import {applyMiddleware, legacy_createStore} from 'redux'
import {thunk} from 'redux-thunk'
import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import type {AccountSetting} from '#/data/content/records'
import {clearCachedUserData, updateCachedUserData} from '#/data/session/currentUser'
import {asyncSettingsPath, initSettings, mergeSettings, refreshSettings, updateSettings} from '#/data/settings/settingsStore'
import {FORGET_USER} from '#/data/store/ownership'
import {type AppDispatch, rootReducer} from '#/data/store/rootReducer'
import {DEFAULT_SETTINGS, type SettingsRecord} from '#/data/store/slices/settings'
import {keyValue} from '#/platform/keyValue/keyValue'

const person = (name: string) => ({username: name, attributes: {sub: name}, signInUserSession: {clockDrift: 0, accessToken: {payload: {exp: 4e9}}}})

/** Stores the settings of one user. Replace `beforeResponse` to delay or reject the response. */
function fakeServer(settings: AccountSetting) {
  const server = {settings, beforeResponse: async () => {}, inputs: [] as object[]}
  vi.stubGlobal('fetch', async (_url: string, {body}: {body: string}) => {
    const {query, variables} = JSON.parse(body)
    const {id: _id, ...change} = variables.input ?? {}
    await server.beforeResponse()
    if (variables.input) server.inputs.push(variables.input)
    server.settings = {...server.settings, ...change}
    // Returns null for every other field of the query.
    const empty = Object.fromEntries(query.match(/\w+/g).map((word: string) => [word, null]))
    const field = variables.input ? 'updateAccountSetting' : 'getAccountSetting'
    return Response.json({data: {[field]: {...empty, __typename: 'AccountSetting', customerQueue: null, ...server.settings}}})
  })
  return server
}
function holdResponses(server: ReturnType<typeof fakeServer>) {
  let release = () => {}
  const held = new Promise<void>(resolve => {
    release = resolve
  })
  server.beforeResponse = () => held
  return () => release()
}
const failRequest = () => Promise.reject(new TypeError('Network request failed'))

const startApp = () => legacy_createStore(rootReducer, undefined, applyMiddleware<AppDispatch>(thunk))
const load = initSettings({isAtmosCompatible: false})

beforeEach(async () => {
  await keyValue.remove(asyncSettingsPath('ann'))
  await updateCachedUserData(person('ann'))
})
afterEach(() => void vi.unstubAllGlobals())

const device = (settings: SettingsRecord) => keyValue.write(asyncSettingsPath('ann'), JSON.stringify({...DEFAULT_SETTINGS, ...settings}))

test.each<[string, {device: SettingsRecord | null; server: AccountSetting | null; isAtmosCompatible?: boolean}, SettingsRecord]>([
  [
    'a setting of the device overrides the server, even if it is false',
    {device: {downloadsAllowWiFiOnly: false}, server: {downloadsAllowWiFiOnly: true}},
    {downloadsAllowWiFiOnly: false},
  ],
  ['the server overrides settings that all devices share', {device: {adOptOut: false}, server: {adOptOut: true}}, {adOptOut: true}],
  ['the server does not override an unsent change', {device: {adOptOut: false, unsentKeys: ['adOptOut']}, server: {adOptOut: true}}, {adOptOut: false}],
  ['without a response all settings come from the device', {device: {adOptOut: true, superfan: true}, server: null}, {adOptOut: true, superfan: true}],
  ['Dolby Atmos is on by default', {device: null, server: null, isAtmosCompatible: true}, {isAtmosEnabled: true}],
  ['Dolby Atmos is off if the phone cannot play it', {device: {isAtmosEnabled: true}, server: null}, {isAtmosEnabled: false}],
])('%s', (_title, copies, expected) => expect(mergeSettings({isAtmosCompatible: false, ...copies})).toMatchObject(expected))

test('a change that could not be sent still applies, and is sent at the next start', async () => {
  const server = fakeServer({adOptOut: false, playbackContinuous: true})
  const store = startApp()
  await store.dispatch(load)
  server.beforeResponse = failRequest
  await store.dispatch(updateSettings({settingsToUpdate: {adOptOut: true}, shouldNetworkUpdate: true}))

  const offline = startApp()
  await offline.dispatch(load)
  expect(offline.getState().settings.settings.adOptOut).toBe(true)

  server.beforeResponse = async () => {}
  const online = startApp()
  await online.dispatch(load)
  expect(online.getState().settings.settings.adOptOut).toBe(true)
  await expect.poll(() => server.inputs).toEqual([{id: 'ann', adOptOut: true}])
  await expect.poll(() => online.getState().settings.settings.unsentKeys).toEqual([])
})

test('after several quick changes the server has the last one, even if the first request is slow', async () => {
  const server = fakeServer({playbackContinuous: true})
  const store = startApp()
  await store.dispatch(load)
  const choose = (playbackContinuous: boolean) => store.dispatch(updateSettings({settingsToUpdate: {playbackContinuous}, shouldNetworkUpdate: true}))
  const aMoment = () => new Promise(resolve => setTimeout(resolve, 10))
  const release = holdResponses(server)
  const first = choose(false)
  await aMoment()
  server.beforeResponse = async () => {}
  const others = [choose(true), choose(false), choose(true)]
  await aMoment()
  release()
  await Promise.all([first, ...others])
  expect(server.settings.playbackContinuous).toBe(true)
  expect(store.getState().settings.settings).toMatchObject({playbackContinuous: true, unsentKeys: []})
})

test('the stored settings apply until the server responds, and the response does not undo a change', async () => {
  const server = fakeServer({playbackContinuous: true})
  await device({playbackContinuous: false, videoWifiOnly: true})
  const release = holdResponses(server)
  const store = startApp()
  const loading = store.dispatch(load)
  const settings = () => store.getState().settings.settings
  await expect.poll(settings).toMatchObject({playbackContinuous: false, videoWifiOnly: true, isAsyncComplete: false})

  await store.dispatch(updateSettings({settingsToUpdate: {videoWifiOnly: false, audioOnlyDownload: true}}))
  release()
  await loading
  expect(settings()).toMatchObject({playbackContinuous: true, videoWifiOnly: false, audioOnlyDownload: true, isAsyncComplete: true})
  expect(JSON.parse((await keyValue.read(asyncSettingsPath('ann'))) ?? '')).toMatchObject({videoWifiOnly: false})
})

test('a refresh applies changes from other devices, except for settings that the user changes meanwhile', async () => {
  const server = fakeServer({playbackContinuous: true, adOptOut: false})
  const store = startApp()
  await store.dispatch(load)
  server.settings = {playbackContinuous: false, adOptOut: true}
  const release = holdResponses(server)
  const refreshing = store.dispatch(refreshSettings({isAtmosCompatible: false}))
  const choosing = store.dispatch(updateSettings({settingsToUpdate: {adOptOut: false}, shouldNetworkUpdate: true}))
  release()
  await Promise.all([refreshing, choosing])
  const expected = {playbackContinuous: false, adOptOut: false}
  expect([store.getState().settings.settings, server.settings]).toMatchObject([expected, expected])
})

test('a response that arrives after sign-out is neither stored nor applied for the next user', async () => {
  const server = fakeServer({superfan: true})
  const release = holdResponses(server)
  const store = startApp()
  const loading = store.dispatch(load)
  await expect.poll(() => store.getState().settings.user).toEqual({sub: 'ann'})

  await clearCachedUserData()
  store.dispatch({type: FORGET_USER})
  await updateCachedUserData(person('ben'))
  release()
  await loading
  expect(store.getState().settings).toEqual({settings: DEFAULT_SETTINGS, user: {}})
  expect([await keyValue.read(asyncSettingsPath('ann')), await keyValue.read(asyncSettingsPath('ben'))]).toEqual([null, null])
})

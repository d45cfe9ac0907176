import {applyMiddleware, legacy_createStore} from 'redux'
import {thunk} from 'redux-thunk'
import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import type {AccountSetting} from '#/data/content/records'
import {clearCachedUserData, updateCachedUserData} from '#/data/session/currentUser'
import {asyncSettingsPath, initSettings, mergeSettings, refreshSettings, updateSettings} from '#/data/settings/settingsStore'
import {type AppDispatch, rootReducer} from '#/data/store/rootReducer'
import {DEFAULT_SETTINGS, resetData, type SettingsRecord} from '#/data/store/slices/settings'
import {keyValue} from '#/platform/keyValue/keyValue'

const person = (name: string) => ({username: name, attributes: {sub: name}, signInUserSession: {clockDrift: 0, accessToken: {payload: {exp: 4e9}}}})

/** The server keeps one listener's settings. `answers` holds an answer back or refuses it. */
function fakeServer(settings: AccountSetting) {
  const server = {settings, answers: async () => {}, inputs: [] as object[]}
  vi.stubGlobal('fetch', async (_url: string, {body}: {body: string}) => {
    const {query, variables} = JSON.parse(body)
    const {id: _id, ...change} = variables.input ?? {}
    await server.answers()
    if (variables.input) server.inputs.push(variables.input)
    server.settings = {...server.settings, ...change}
    // The client complains at length about a record that lacks a field, so each has all of them.
    const empty = Object.fromEntries(query.match(/\w+/g).map((word: string) => [word, null]))
    const field = variables.input ? 'updateAccountSetting' : 'getAccountSetting'
    return Response.json({data: {[field]: {...empty, __typename: 'AccountSetting', customerQueue: null, ...server.settings}}})
  })
  return server
}
function silent(server: ReturnType<typeof fakeServer>) {
  let answer = () => {}
  const held = new Promise<void>(resolve => {
    answer = resolve
  })
  server.answers = () => held
  return () => answer()
}
const refuses = () => Promise.reject(new TypeError('Network request failed'))

const startApp = () => legacy_createStore(rootReducer, undefined, applyMiddleware<AppDispatch>(thunk))
const load = initSettings({isAtmosCompatible: false})

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  await keyValue.remove(asyncSettingsPath('ann'))
  await updateCachedUserData(person('ann'))
})
afterEach(() => void vi.unstubAllGlobals())

const device = (settings: SettingsRecord) => keyValue.write(asyncSettingsPath('ann'), JSON.stringify({...DEFAULT_SETTINGS, ...settings}))

test.each<[string, {device: SettingsRecord | null; server: AccountSetting | null; isAtmosCompatible?: boolean}, SettingsRecord]>([
  [
    'a stored "no" of the device beats the server',
    {device: {downloadsAllowWiFiOnly: false}, server: {downloadsAllowWiFiOnly: true}},
    {downloadsAllowWiFiOnly: false},
  ],
  ['the server knows the choices made elsewhere', {device: {adOptOut: false}, server: {adOptOut: true}}, {adOptOut: true}],
  ['but not one that it was never told', {device: {adOptOut: false, unsentKeys: ['adOptOut']}, server: {adOptOut: true}}, {adOptOut: false}],
  ['without the server the device knows everything', {device: {adOptOut: true, superfan: true}, server: null}, {adOptOut: true, superfan: true}],
  ['Dolby Atmos is on until switched off', {device: null, server: null, isAtmosCompatible: true}, {isAtmosEnabled: true}],
  ['where the phone can play it', {device: {isAtmosEnabled: true}, server: null}, {isAtmosEnabled: false}],
])('%s', (_title, copies, expected) => expect(mergeSettings({isAtmosCompatible: false, ...copies})).toMatchObject(expected))

test('a choice that the server did not get holds, and is sent at the next start', async () => {
  const server = fakeServer({adOptOut: false, playbackContinuous: true})
  const store = startApp()
  await store.dispatch(load)
  server.answers = refuses
  await store.dispatch(updateSettings({settingsToUpdate: {adOptOut: true}, shouldNetworkUpdate: true}))

  const offline = startApp()
  await offline.dispatch(load)
  expect(offline.getState().settings.settings.adOptOut).toBe(true)

  server.answers = async () => {}
  const online = startApp()
  await online.dispatch(load)
  expect(online.getState().settings.settings.adOptOut).toBe(true)
  await expect.poll(() => server.inputs).toEqual([{id: 'ann', adOptOut: true}])
  await expect.poll(() => online.getState().settings.settings.unsentKeys).toEqual([])
})

test('the server ends with the last of several quick choices, however slow the way of the first', async () => {
  const server = fakeServer({playbackContinuous: true})
  const store = startApp()
  await store.dispatch(load)
  const choose = (playbackContinuous: boolean) => store.dispatch(updateSettings({settingsToUpdate: {playbackContinuous}, shouldNetworkUpdate: true}))
  const aMoment = () => new Promise(resolve => setTimeout(resolve, 10))
  const arrive = silent(server)
  const first = choose(false)
  await aMoment()
  server.answers = async () => {}
  const others = [choose(true), choose(false), choose(true)]
  await aMoment()
  arrive()
  await Promise.all([first, ...others])
  expect(server.settings.playbackContinuous).toBe(true)
  expect(store.getState().settings.settings).toMatchObject({playbackContinuous: true, unsentKeys: []})
})

test('while the server is silent the device’s settings hold, and a change survives its answer', async () => {
  const server = fakeServer({playbackContinuous: true})
  await device({playbackContinuous: false, videoWifiOnly: true})
  const answer = silent(server)
  const store = startApp()
  const loading = store.dispatch(load)
  const settings = () => store.getState().settings.settings
  await expect.poll(settings).toMatchObject({playbackContinuous: false, videoWifiOnly: true, isAsyncComplete: false})

  await store.dispatch(updateSettings({settingsToUpdate: {videoWifiOnly: false, audioOnlyDownload: true}}))
  answer()
  await loading
  expect(settings()).toMatchObject({playbackContinuous: true, videoWifiOnly: false, audioOnlyDownload: true, isAsyncComplete: true})
  expect(JSON.parse((await keyValue.read(asyncSettingsPath('ann'))) ?? '')).toMatchObject({videoWifiOnly: false})
})

test('what another device has chosen is taken over, but for what is chosen here meanwhile', async () => {
  const server = fakeServer({playbackContinuous: true, adOptOut: false})
  const store = startApp()
  await store.dispatch(load)
  server.settings = {playbackContinuous: false, adOptOut: true}
  const answer = silent(server)
  const refreshing = store.dispatch(refreshSettings({isAtmosCompatible: false}))
  const choosing = store.dispatch(updateSettings({settingsToUpdate: {adOptOut: false}, shouldNetworkUpdate: true}))
  answer()
  await Promise.all([refreshing, choosing])
  const expected = {playbackContinuous: false, adOptOut: false}
  expect([store.getState().settings.settings, server.settings]).toMatchObject([expected, expected])
})

test('settings that arrive after the listener has left reach neither the next one nor the device', async () => {
  const server = fakeServer({superfan: true})
  const answer = silent(server)
  const store = startApp()
  const loading = store.dispatch(load)
  await expect.poll(() => store.getState().settings.user).toEqual({sub: 'ann'})

  await clearCachedUserData()
  store.dispatch(resetData())
  await updateCachedUserData(person('ben'))
  answer()
  await loading
  expect(store.getState().settings).toEqual({settings: DEFAULT_SETTINGS, user: {}})
  expect([await keyValue.read(asyncSettingsPath('ann')), await keyValue.read(asyncSettingsPath('ben'))]).toEqual([null, null])
})

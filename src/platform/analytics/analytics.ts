import * as sdk from '@amplitude/analytics-react-native'
import {services} from '../services'
import type {Analytics, AnalyticsEvent} from './contract'
import {sdkStorage} from './sdkStorage'

// Set on each event: otherwise the SDK uses the user who is signed in when it sends the event, not when it was tracked.
let eventOptions: {user_id?: string} = {}

export const analytics: Analytics = {
  async add({name, type, setup, execute}) {
    await sdk.add({name, type, setup, execute: async event => ({...event, ...(await execute(event as AnalyticsEvent))})}).promise
  },
  // Attribution and remote config would delay `init` by network requests, and the splash screen waits for it.
  async init(key, userId, {trackingOptions}) {
    services.setUser(userId)
    eventOptions = {user_id: userId ?? undefined}
    const network = {attribution: {disabled: true}, remoteConfig: {fetchRemoteConfig: false}}
    await sdk.init(key, userId ?? undefined, {trackingOptions, storageProvider: sdkStorage, cookieStorage: sdkStorage, ...network}).promise
  },
  track: (name, properties) => void sdk.track(name, properties, eventOptions),
  identify(values) {
    const identity = new sdk.Identify()
    for (const [key, value] of Object.entries(values)) identity.set(key, value as string)
    return sdk.identify(identity).promise
  },
  setUserId(id) {
    services.setUser(id)
    eventOptions = {user_id: id ?? undefined}
    sdk.setUserId(id ?? undefined)
  },
  getDeviceId: () => sdk.getDeviceId(),
  setDeviceId: id => sdk.setDeviceId(id),
  setOptOut: out => sdk.setOptOut(out),
}

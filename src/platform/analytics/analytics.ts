import * as sdk from '@amplitude/analytics-react-native'
import {services} from '../services'
import type {Analytics, AnalyticsEvent} from './contract'

// Otherwise the kit gives an event to whoever is signed in when it gets round to sending it.
let owner: {user_id?: string} = {}

export const analytics: Analytics = {
  async add({name, type, setup, execute}) {
    await sdk.add({name, type, setup, execute: async event => ({...event, ...(await execute(event as AnalyticsEvent))})}).promise
  },
  // Both would ask the network before `init` resolves, and the splash waits for it.
  async init(key, userId, {trackingOptions}) {
    services.setUser(userId)
    owner = {user_id: userId ?? undefined}
    await sdk.init(key, userId ?? undefined, {trackingOptions, attribution: {disabled: true}, remoteConfig: {fetchRemoteConfig: false}}).promise
  },
  track: (name, properties) => void sdk.track(name, properties, owner),
  identify(values) {
    const identity = new sdk.Identify()
    for (const [key, value] of Object.entries(values)) identity.set(key, value as string)
    return sdk.identify(identity).promise
  },
  setUserId(id) {
    services.setUser(id)
    owner = {user_id: id ?? undefined}
    sdk.setUserId(id ?? undefined)
  },
  getDeviceId: () => sdk.getDeviceId(),
  setDeviceId: id => sdk.setDeviceId(id),
  setOptOut: out => sdk.setOptOut(out),
}

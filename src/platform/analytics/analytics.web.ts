import {runExclusive} from '#/platform/async/runExclusive'
import {services} from '../services'
import {connection} from '../services/connection'
import {discard, record} from '../services/records'
import type {Analytics, Plugin} from './contract'

const plugins: Plugin[] = []
let deviceId: string | undefined
let optedOut = false

async function send(name: string, properties: Record<string, string>, user: string | null) {
  const id = deviceId ?? (await services.device())
  const event = {idfv: id, adid: id, device_id: id}
  for (const plugin of plugins) Object.assign(event, await plugin.execute(event))
  if (!optedOut) record('analytics', 'event', name, properties, user)
}

export const analytics: Analytics = {
  async add(plugin) {
    plugins.push(plugin)
    await plugin.setup()
  },
  async init(_key, userId) {
    deviceId ??= await services.device()
    services.setUser(userId)
  },
  track(name, properties) {
    if (optedOut) return
    // Plugins are asynchronous: the mutex keeps events in order, and each event keeps the user who was signed in.
    const {user} = connection
    runExclusive('analytics', () => send(name, properties, user)).catch(error => console.warn(`Event ${name} is lost`, error))
  },
  async identify(values) {
    if (!optedOut) services.record('analytics', 'identify', 'identify', values)
  },
  setUserId: services.setUser,
  getDeviceId: () => deviceId,
  setDeviceId(id) {
    deviceId = id
  },
  setOptOut(out) {
    optedOut = out
    if (out) discard('analytics')
  },
}

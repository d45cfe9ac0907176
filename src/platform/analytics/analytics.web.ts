import {inTurn} from '#/core/order/inTurn'
import {services} from '../services'
import {discard} from '../services/records'
import type {Analytics, Plugin} from './contract'

const plugins: Plugin[] = []
let deviceId: string | undefined
let optedOut = false

async function send(name: string, properties: Record<string, string>) {
  const id = deviceId ?? (await services.device())
  const event = {idfv: id, adid: id, device_id: id}
  for (const plugin of plugins) Object.assign(event, await plugin.execute(event))
  if (!optedOut) services.record('analytics', 'event', name, properties)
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
    // Plugins take their time, events keep their order.
    inTurn('analytics', () => send(name, properties)).catch(failure => console.warn(`Event ${name} is lost`, failure))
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

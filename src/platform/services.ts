import type {Services} from './contract'
import {onChange, reconnect} from './services/changes'
import {connection, device, fetchJson} from './services/connection'
import {flush, record} from './services/records'

export const services: Services = {
  configure({url}) {
    connection.address = url.replace(/\/$/, '')
    void reconnect()
  },
  setUser(id) {
    if (id === connection.user) return
    connection.user = id
    void reconnect()
  },
  device,
  record,
  flush,
  get: fetchJson,
  post: fetchJson,
  onChange,
}

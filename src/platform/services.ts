import type {Services} from './contract'
import {follow, onChange} from './services/changes'
import {ask, connection, device} from './services/connection'
import {flush, record} from './services/records'

export const services: Services = {
  configure({url}) {
    connection.address = url.replace(/\/$/, '')
    void follow()
  },
  setUser(id) {
    if (id === connection.user) return
    connection.user = id
    void follow()
  },
  device,
  record,
  flush,
  get: ask,
  post: ask,
  onChange,
}

import {analytics} from '#/platform/analytics/analytics'
import type {Plugin} from '#/platform/analytics/contract'
import {phone} from '#/platform/phone/phone'

/** Makes the identifier that the store gives the device the one under which its events are counted. */
export const DeviceIdPlugin: Plugin = {
  name: 'device-id-plugin',
  type: 'enrichment',
  setup: async () => {},
  execute: async event => {
    const id = phone.os === 'ios' ? event.idfv?.toLowerCase() : event.adid
    // An event with neither a device nor a listener would be refused.
    if (!id) return event
    analytics.setDeviceId(id)
    return {...event, device_id: id}
  },
}

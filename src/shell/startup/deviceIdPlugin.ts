import {analytics} from '#/platform/analytics/analytics'
import type {Plugin} from '#/platform/analytics/contract'
import {phone} from '#/platform/phone/phone'

/** Uses the device's advertising or vendor id as the analytics device id. */
export const DeviceIdPlugin: Plugin = {
  name: 'device-id-plugin',
  type: 'enrichment',
  setup: async () => {},
  execute: async event => {
    const id = phone.os === 'ios' ? event.idfv?.toLowerCase() : event.adid
    // Keep the default device id: events without a device or user id are rejected.
    if (!id) return event
    analytics.setDeviceId(id)
    return {...event, device_id: id}
  },
}

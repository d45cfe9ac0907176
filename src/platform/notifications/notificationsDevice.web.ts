import type {Device, NotificationsState} from '../devices/contract'
import {createDevice} from '../devices/device'

export const notificationsDevice: Device<NotificationsState> = createDevice('notifications', {
  initial: () => ({permission: 'granted'}),
  controls: () =>
    (['granted', 'denied', 'blocked'] as const).map(permission => ({
      word: permission,
      on: notificationsDevice.state.permission === permission,
      press: () => notificationsDevice.set({permission}),
    })),
})

import {systemDialog} from '../systemDialog'
import type {Notifications} from './contract'
import {notificationsDevice} from './notificationsDevice'

export const notifications: Notifications = {
  permission: async () => notificationsDevice.state.permission,
  // Like the real system, shows the dialog only once.
  async request() {
    if (notificationsDevice.state.permission !== 'denied') return
    const permission = await new Promise<'granted' | 'blocked'>(resolve =>
      systemDialog({
        role: 'alertdialog',
        title: 'Allow Brimola to send you notifications?',
        buttons: [
          {text: 'Allow', onPress: () => resolve('granted')},
          {text: 'Don’t allow', onPress: () => resolve('blocked')},
        ],
      }),
    )
    notificationsDevice.set({permission})
  },
}

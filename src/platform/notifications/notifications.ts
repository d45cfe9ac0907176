import {getPermissionsAsync, IosAuthorizationStatus, requestPermissionsAsync} from 'expo-notifications'
import type {Notifications} from './contract'

export const notifications: Notifications = {
  async permission() {
    const {granted, canAskAgain, ios} = await getPermissionsAsync()
    if (granted || ios?.status === IosAuthorizationStatus.PROVISIONAL) return 'granted'
    return canAskAgain ? 'denied' : 'blocked'
  },
  async request({alert, sound, badge, provisional}) {
    await requestPermissionsAsync({ios: {allowAlert: alert, allowSound: sound, allowBadge: badge, allowProvisional: provisional}})
  },
}

import {Alert} from 'react-native'
import {phone} from '../phone/phone'
import {createAlertQueue} from './alertQueue'
import type {Alerts} from './contract'

/** React Native loses alerts that are shown in the background. Android closes the open one when it shows another, or recreates the screens. */
const queue = createAlertQueue(({title, message, buttons}) => {
  if (phone.appState() === 'background') return false
  Alert.alert(title, message, buttons)
  return true
})

let isWatching = false

export const alerts: Alerts = {
  show(...alert) {
    if (!isWatching) phone.onAppState(state => state !== 'background' && queue.reopen({isClosed: phone.os === 'android'}))
    isWatching = true
    queue.show(...alert)
  },
}

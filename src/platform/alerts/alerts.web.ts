import {systemDialog} from '../systemDialog'
import {createAlertQueue} from './alertQueue'
import type {Alerts} from './contract'

const queue = createAlertQueue(alert => {
  if (typeof document === 'undefined') return false // unit tests have no DOM
  systemDialog({role: 'alertdialog', ...alert})
  return true
})

export const alerts: Alerts = {show: queue.show}

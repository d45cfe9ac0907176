import {systemDialog} from '../systemDialog'
import type {AlertButton, Alerts} from './contract'

const waiting: (() => void)[] = []
let open = false

function showNext() {
  const next = waiting.shift()
  open = next !== undefined
  next?.()
}

export const alerts: Alerts = {
  show(title, message, buttons) {
    if (typeof document === 'undefined') return // a unit test has nobody to ask
    const closing = ({text, onPress}: AlertButton) => ({
      text,
      onPress() {
        try {
          onPress?.()
        } finally {
          showNext()
        }
      },
    })
    const offered = buttons?.length ? buttons : [{text: 'OK'}]
    waiting.push(() => systemDialog({role: 'alertdialog', title, message, buttons: offered.map(closing)}))
    if (!open) showNext()
  },
}

import {systemDialog} from '../systemDialog'
import type {AlertButton, Alerts} from './contract'

const queue: (() => void)[] = []
let open = false

function showNext() {
  const next = queue.shift()
  open = next !== undefined
  next?.()
}

export const alerts: Alerts = {
  show(title, message, buttons) {
    if (typeof document === 'undefined') return // unit tests have no DOM
    const withNextAlert = ({text, onPress}: AlertButton) => ({
      text,
      onPress() {
        try {
          onPress?.()
        } finally {
          showNext()
        }
      },
    })
    const shown = buttons?.length ? buttons : [{text: 'OK'}]
    queue.push(() => systemDialog({role: 'alertdialog', title, message, buttons: shown.map(withNextAlert)}))
    if (!open) showNext()
  },
}

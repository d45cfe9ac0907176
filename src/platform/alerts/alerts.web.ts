import {systemDialog} from '../systemDialog'
import type {AlertButton, Alerts} from './contract'
import {showOnce} from './showOnce'

const queue: (() => void)[] = []
let open = false

function showNext() {
  const next = queue.shift()
  open = next !== undefined
  next?.()
}

export const alerts: Alerts = {
  show: showOnce((title, message, buttons = []) => {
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
    queue.push(() => systemDialog({role: 'alertdialog', title, message, buttons: buttons.map(withNextAlert)}))
    if (!open) showNext()
  }),
}

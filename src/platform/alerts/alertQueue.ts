import type {AlertButton, Alerts} from './contract'

type Alert = {title: string; message?: string; buttons: AlertButton[]}

/**
 * Shows one alert at a time, and none twice while it waits for its answer: several requests can fail at once.
 * `open` returns false if the alert has to wait for `reopen`. It must pass the user's answer to `onPress`.
 */
export function createAlertQueue(open: (alert: Alert) => boolean) {
  const queue: Alert[] = []
  let isOpen = false

  const withNextAlert = ({onPress, ...button}: AlertButton): AlertButton => ({
    ...button,
    onPress() {
      queue.shift()
      isOpen = false
      try {
        onPress?.()
      } finally {
        showFirst()
      }
    },
  })

  function showFirst() {
    const [first] = queue
    if (first && !isOpen) isOpen = open({...first, buttons: first.buttons.map(withNextAlert)})
  }

  const show: Alerts['show'] = (title, message, buttons = [{text: 'OK'}]) => {
    if (queue.some(waiting => waiting.title === title && waiting.message === message)) return
    queue.push({title, message, buttons})
    showFirst()
  }
  /** Shows the first alert, again if the system has closed it. */
  const reopen = ({isClosed = false} = {}) => {
    if (isClosed) isOpen = false
    showFirst()
  }
  return {show, reopen}
}

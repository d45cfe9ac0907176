import type {Alerts} from './contract'

/** Ignores an alert that is already open: several requests can fail at once. `show` must pass the user's answer to `onPress`. */
export function showOnce(show: Alerts['show']): Alerts['show'] {
  const open = new Set<string>()
  return (title, message, buttons = [{text: 'OK'}]) => {
    const key = JSON.stringify([title, message])
    if (open.has(key)) return
    open.add(key)
    const closing = buttons.map(button => ({
      ...button,
      onPress() {
        open.delete(key)
        button.onPress?.()
      },
    }))
    show(title, message, closing)
  }
}

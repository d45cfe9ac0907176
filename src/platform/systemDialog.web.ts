type Dialog = {role?: 'dialog' | 'alertdialog'; title: string; message?: string; buttons: {text: string; onPress?(): void}[]}

const DIALOG =
  'width: min(290px, 80vw); margin: auto; padding: 0; border: 0; border-radius: 14px; color: #fff; background: #2c2c2e; font: 15px/1.35 system-ui; text-align: center; box-shadow: 0 0 0 100vmax #0008'
const BUTTON =
  'display: block; width: 100%; padding: 12px; border: 0; border-top: 1px solid #48484a; color: #64b5ff; background: none; font: inherit; font-weight: 600; cursor: pointer'

const cancels = new WeakMap<Element, () => void>()
const findTop = () => [...document.querySelectorAll('dialog')].at(-1)

/** The back button: cancels the topmost dialog. Returns false if none is open, so that the application handles it. */
export function cancelSystemDialog(): boolean {
  const top = findTop()
  if (top) cancels.get(top)?.()
  return top !== undefined
}

/** Simulates a dialog of the phone's system, above the whole application. Tests find it by role and name. */
export function systemDialog({role = 'dialog', title, message, buttons}: Dialog): HTMLDialogElement {
  const dialog = document.createElement('dialog')
  dialog.style.cssText = DIALOG
  dialog.setAttribute('role', role)
  dialog.setAttribute('aria-label', title)
  dialog.setAttribute('closedby', 'none')

  const text = document.createElement('div')
  text.style.cssText = 'padding: 18px 16px; white-space: pre-line; overflow-wrap: anywhere'
  const heading = document.createElement('strong')
  heading.textContent = title
  text.append(heading)
  if (message) text.append(`\n${message}`)
  dialog.append(text)

  const press = (onPress?: () => void) => {
    dialog.close()
    dialog.remove()
    onPress?.()
  }
  for (const {text, onPress} of buttons) {
    const button = document.createElement('button')
    button.style.cssText = BUTTON
    button.textContent = text
    // Ignores the second click of a double click that has opened this dialog.
    button.onclick = ({detail}) => detail < 2 && press(onPress)
    dialog.append(button)
  }

  // The last button cancels. An alert has to be answered.
  if (role === 'dialog') cancels.set(dialog, () => press(buttons.at(-1)?.onPress))

  // Captured before a sheet beneath handles the key, because that would close too.
  const keys = new AbortController()
  const onKey = (event: KeyboardEvent) => {
    if (!dialog.isConnected) return keys.abort()
    if (event.key !== 'Escape' || findTop() !== dialog) return
    event.preventDefault()
    event.stopImmediatePropagation()
    if (event.type === 'keyup') cancelSystemDialog()
  }
  for (const type of ['keydown', 'keyup'] as const) window.addEventListener(type, onKey, {capture: true, signal: keys.signal})
  document.body.append(dialog)
  dialog.showModal()
  return dialog
}

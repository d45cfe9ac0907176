/**
 * In a browser the toolkit leaves Enter on a link to the browser, which only follows real addresses: our links are pressed here.
 * Returns its own remover.
 */
export function pressLinksWithEnter(): () => void {
  if (typeof document === 'undefined') return () => {}
  // A button answers as soon as the key goes down, and may leave the focus on a link before it comes up again.
  let pressed: EventTarget | null = null
  const begin = ({target}: KeyboardEvent) => {
    pressed = target
  }
  const press = ({key, target}: KeyboardEvent) => {
    if (key === 'Enter' && target === pressed && target instanceof HTMLElement && target.role === 'link' && target.tagName !== 'A') target.click()
  }
  document.addEventListener('keydown', begin, true)
  document.addEventListener('keyup', press)
  return () => {
    document.removeEventListener('keydown', begin, true)
    document.removeEventListener('keyup', press)
  }
}

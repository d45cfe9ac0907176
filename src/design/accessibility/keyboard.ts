/**
 * React Native Web leaves Enter on a link to the browser, which only handles links with an `href`. This triggers `onPress` for the others.
 * Returns a cleanup function.
 */
export function pressLinksWithEnter(): () => void {
  if (typeof document === 'undefined') return () => {}
  // A button reacts to keydown and may move the focus to a link before keyup, so both events must have the same target.
  let keydownTarget: EventTarget | null = null
  const onKeyDown = ({target}: KeyboardEvent) => {
    keydownTarget = target
  }
  const onKeyUp = ({key, target}: KeyboardEvent) => {
    if (key === 'Enter' && target === keydownTarget && target instanceof HTMLElement && target.role === 'link' && target.tagName !== 'A') target.click()
  }
  document.addEventListener('keydown', onKeyDown, true)
  document.addEventListener('keyup', onKeyUp)
  return () => {
    document.removeEventListener('keydown', onKeyDown, true)
    document.removeEventListener('keyup', onKeyUp)
  }
}

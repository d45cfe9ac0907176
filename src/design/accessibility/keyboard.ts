/**
 * In a browser the toolkit leaves Enter on a link to the browser, which only follows real addresses: our links are pressed here.
 * Returns its own remover.
 */
export function pressLinksWithEnter(): () => void {
  if (typeof document === 'undefined') return () => {}
  const press = ({key, target}: KeyboardEvent) => {
    if (key === 'Enter' && target instanceof HTMLElement && target.role === 'link' && target.tagName !== 'A') target.click()
  }
  document.addEventListener('keyup', press)
  return () => document.removeEventListener('keyup', press)
}

import type {Toast} from './contexts'

let render: ((toast: Toast) => unknown) | undefined

/** For code outside React. Components use `ToastContext`. */
export const showToast = (toast: Toast) => void render?.(toast)

export const showPlusOnlyToast = () => showToast({type: 'error', text: 'This episode is for Brimola+ listeners.', key: 'plus-only'})

/** Returns a cleanup function for `useEffect`. */
export function setToastRenderer(renderer: (toast: Toast) => unknown): () => void {
  render = renderer
  return () => {
    if (render === renderer) render = undefined
  }
}

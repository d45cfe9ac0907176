import type {Toast} from './contexts'

let show: ((toast: Toast) => unknown) | undefined

/** For logic that no component calls. Components use `ToastContext`. */
export const showToast = (toast: Toast) => void show?.(toast)

export const showPlusOnlyToast = () => showToast({type: 'error', text: 'This episode is for Brimola+ listeners.', key: 'plus-only'})

/** Gives the function that takes the bar away again. */
export function drawToastsWith(draw: (toast: Toast) => unknown): () => void {
  show = draw
  return () => {
    if (show === draw) show = undefined
  }
}

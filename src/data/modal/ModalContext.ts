import {createContext, useContext, useEffect, useEffectEvent} from 'react'

/** What the host offers to the modal that it renders. */
export type ModalHost = {
  /** Removes this modal, but not another one that was opened with the same key since. */
  remove(): void
  /** Call it when the closing animation starts, so that the screen below is interactive again. */
  startClosing(): void
  /** Handles the back button, which otherwise removes the modal. Returns a function that unsubscribes. */
  onBack(handler: () => void): () => void
}

export const ModalContext = createContext<ModalHost | null>(null)

/** For a modal that the back button must not close, or that has its own closing animation. */
export function useModalBack(handler: () => void) {
  const host = useContext(ModalContext)
  const onBack = useEffectEvent(handler)
  useEffect(() => host?.onBack(() => onBack()), [host])
}

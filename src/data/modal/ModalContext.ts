import {createContext, useContext, useEffect, useEffectEvent} from 'react'

/** What a modal can ask of the host that draws it. */
export type ModalHost = {
  /** Takes this modal away, but no other that was opened under its key meanwhile. */
  remove(): void
  /** The modal is on its way out: what lies below it can be used again. */
  letGo(): void
  /** Answers the phone's back key from now on. Without an answer the key takes the modal away. */
  onBack(answer: () => void): () => void
}

export const ModalContext = createContext<ModalHost | null>(null)

/** For a modal that closes in a way of its own, or that the back key must not close. */
export function useModalBack(answer: () => void) {
  const host = useContext(ModalContext)
  const onBack = useEffectEvent(answer)
  useEffect(() => host?.onBack(() => onBack()), [host])
}

import {type ComponentRef, createContext, useContext, useEffect, useRef} from 'react'
import type {View} from 'react-native'
import {announce} from '#/design/accessibility/useAnnouncement'

type ViewRef = ComponentRef<typeof View>

type FormContextValue = {
  /** Scrolls a view of the form into sight. */
  reveal: (view: ViewRef) => void
  /** How often a submit was rejected by validation. */
  refusals: number
}

export const FormContext = createContext<FormContextValue>({reveal: () => {}, refusals: 0})

/** Announces an error and scrolls to it when it appears, and again after each rejected submit. Returns the ref for its view. */
export function useRevealError(error?: string | null | false) {
  const viewRef = useRef<ViewRef>(null)
  const form = useContext(FormContext)
  useEffect(() => {
    if (!error) return
    announce(error)
    if (viewRef.current) form.reveal(viewRef.current)
  }, [error, form])
  return viewRef
}

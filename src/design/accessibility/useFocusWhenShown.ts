import {type ComponentRef, useEffect, useRef} from 'react'
import type {View} from 'react-native'

/** Moves the focus into a dialog on mount and restores it on unmount, in browsers only: screen readers on phones do so by themselves. */
export function useFocusWhenShown() {
  const ref = useRef<ComponentRef<typeof View>>(null)
  useEffect(() => {
    if (typeof document === 'undefined') return
    const previous = document.activeElement
    const dialog: unknown = ref.current
    // The user may have moved the focus into the dialog already.
    if (!(dialog instanceof HTMLElement) || dialog.parentElement?.contains(previous)) return
    dialog.focus({preventScroll: true})
    return () => {
      if (previous instanceof HTMLElement) previous.focus({preventScroll: true})
    }
  }, [])
  return ref
}

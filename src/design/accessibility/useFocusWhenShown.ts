import {type ComponentRef, useEffect, useRef} from 'react'
import type {View} from 'react-native'

/** In a browser the keyboard goes into a dialog when it shows, and back when it is gone. Screen readers of phones do so by themselves. */
export function useFocusWhenShown() {
  const shown = useRef<ComponentRef<typeof View>>(null)
  useEffect(() => {
    if (typeof document === 'undefined') return
    const before = document.activeElement
    const dialog: unknown = shown.current
    // A quick keyboard may be inside already.
    if (!(dialog instanceof HTMLElement) || dialog.parentElement?.contains(before)) return
    dialog.focus({preventScroll: true})
    return () => {
      if (before instanceof HTMLElement) before.focus({preventScroll: true})
    }
  }, [])
  return shown
}

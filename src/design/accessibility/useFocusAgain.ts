import {type ComponentRef, useEffect, useRef} from 'react'
import type {TouchableOpacity} from 'react-native'

/** A browser takes the focus from a control that is out of use for a moment. Afterwards it has it again, unless the listener has gone on. */
export function useFocusAgain(isInUse: boolean) {
  const control = useRef<ComponentRef<typeof TouchableOpacity>>(null)
  const hasFocus = useRef(false)
  useEffect(() => {
    if (isInUse && hasFocus.current && document.activeElement === document.body) control.current?.focus()
  }, [isInUse])

  if (typeof document === 'undefined') return undefined
  return {
    ref: control,
    onFocus: () => {
      hasFocus.current = true
    },
    onBlur: () => {
      if (isInUse) hasFocus.current = false
    },
  }
}

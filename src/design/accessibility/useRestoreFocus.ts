import {type ComponentRef, useEffect, useRef} from 'react'
import type {TouchableOpacity} from 'react-native'

/** A browser blurs a control when it is disabled. Restores the focus once it is enabled again, unless the user has focused something else. */
export function useRestoreFocus(isEnabled: boolean) {
  const control = useRef<ComponentRef<typeof TouchableOpacity>>(null)
  const hasFocus = useRef(false)
  useEffect(() => {
    if (isEnabled && hasFocus.current && document.activeElement === document.body) control.current?.focus()
  }, [isEnabled])

  if (typeof document === 'undefined') return undefined
  return {
    ref: control,
    onFocus: () => {
      hasFocus.current = true
    },
    onBlur: () => {
      if (isEnabled) hasFocus.current = false
    },
  }
}

import {type ComponentRef, useEffect, useRef} from 'react'
import type {View} from 'react-native'

/**
 * Makes a covered view `inert` in a browser, so that it cannot be focused, and restores the focus afterwards.
 * Phones use `importantForAccessibility` instead.
 */
export function useInert(isCovered: boolean) {
  const covered = useRef<ComponentRef<typeof View>>(null)
  useEffect(() => {
    const element: unknown = covered.current
    if (!isCovered || typeof document === 'undefined' || !(element instanceof HTMLElement)) return
    const previous = document.activeElement
    element.inert = true
    return () => {
      element.inert = false
      if (previous instanceof HTMLElement && element.contains(previous)) previous.focus({preventScroll: true})
    }
  }, [isCovered])
  return covered
}

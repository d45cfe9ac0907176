import {type ComponentRef, useEffect, useRef} from 'react'
import type {View} from 'react-native'

/**
 * In a browser a view that is covered takes no focus, and has it back afterwards where it was.
 * Phones have `importantForAccessibility` for that.
 */
export function useInert(isCovered: boolean) {
  const covered = useRef<ComponentRef<typeof View>>(null)
  useEffect(() => {
    const element: unknown = covered.current
    if (!isCovered || typeof document === 'undefined' || !(element instanceof HTMLElement)) return
    const before = document.activeElement
    element.inert = true
    return () => {
      element.inert = false
      if (before instanceof HTMLElement && element.contains(before)) before.focus({preventScroll: true})
    }
  }, [isCovered])
  return covered
}

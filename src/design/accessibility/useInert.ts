import {useEffect, useRef} from 'react'
import type {View} from 'react-native'

/** In a browser a view that is covered takes no focus while this is true. Phones have `importantForAccessibility` for that. */
export function useInert(isCovered: boolean) {
  const covered = useRef<View>(null)
  useEffect(() => {
    if (typeof document === 'undefined') return
    const element: unknown = covered.current
    if (element instanceof HTMLElement) element.inert = isCovered
  }, [isCovered])
  return covered
}

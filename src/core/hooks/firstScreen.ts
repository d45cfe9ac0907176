import {useEffect, useSyncExternalStore} from 'react'
import {afterPaint} from '#/core/afterPaint'
import {createListeners} from '#/platform/listeners'

// What the first screen shows is drawn before what lies over it, behind it and beside it.

/** A screen whose rows are slow holds nothing else up. */
const PATIENCE_MS = 1000

let isDrawn = false
const changes = createListeners()

function tell() {
  if (isDrawn) return
  isDrawn = true
  changes.notify()
}

/** For the screen that a start leads to: tells the rest once it stands there with what it has to show. */
export function useFirstScreen(hasContent: boolean) {
  useEffect(() => {
    if (hasContent && !isDrawn) return afterPaint(tell)
  }, [hasContent])
}

/** For what the first screen does without: false until that one is drawn. */
export function useIsFirstScreenDrawn(): boolean {
  useEffect(() => {
    const timer = setTimeout(tell, PATIENCE_MS)
    return () => clearTimeout(timer)
  }, [])
  return useSyncExternalStore(changes.add, () => isDrawn)
}

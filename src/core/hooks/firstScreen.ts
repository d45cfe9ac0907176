import {useEffect, useSyncExternalStore} from 'react'
import {afterPaint} from '#/core/afterPaint'
import {createListeners} from '#/platform/listeners'

// Renders the first screen before the other tabs, the player and everything else that isn't visible yet.

/** The rest renders after this timeout even if the first screen is still loading. */
const TIMEOUT_MS = 1000

let isRendered = false
const changes = createListeners()

function markRendered() {
  if (isRendered) return
  isRendered = true
  changes.notify()
}

/** Call it in each screen that can be the first one after startup. */
export function useFirstScreen(hasContent: boolean) {
  useEffect(() => {
    if (hasContent && !isRendered) return afterPaint(markRendered)
  }, [hasContent])
}

/** Returns false until the first screen has rendered its content. */
export function useIsFirstScreenRendered(): boolean {
  useEffect(() => {
    const timer = setTimeout(markRendered, TIMEOUT_MS)
    return () => clearTimeout(timer)
  }, [])
  return useSyncExternalStore(changes.add, () => isRendered)
}

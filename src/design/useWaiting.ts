import {useCallback, useState} from 'react'

/** Most requests finish faster than this, and a spinner would only flicker. */
const SPINNER_DELAY_MS = 300

/** Loading state for a press: `isWaiting` is true while the promise passed to `waitFor` is pending, after a short delay. */
export function useWaiting() {
  const [isWaiting, setWaiting] = useState(false)
  const waitFor = useCallback(async (work: unknown) => {
    const timer = setTimeout(() => setWaiting(true), SPINNER_DELAY_MS)
    try {
      await work
    } finally {
      clearTimeout(timer)
      setWaiting(false)
    }
  }, [])
  return {isWaiting, waitFor}
}

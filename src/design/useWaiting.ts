import {useCallback, useState} from 'react'

/** Most answers are here before anybody misses them. */
const PATIENCE_MS = 300

/** Tells when the listener has begun to wait for what a press started. */
export function useWaiting() {
  const [isWaiting, setWaiting] = useState(false)
  const waitFor = useCallback(async (work: unknown) => {
    const beginning = setTimeout(() => setWaiting(true), PATIENCE_MS)
    try {
      await work
    } finally {
      clearTimeout(beginning)
      setWaiting(false)
    }
  }, [])
  return {isWaiting, waitFor}
}

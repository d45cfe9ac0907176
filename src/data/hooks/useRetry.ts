import {useEffect, useEffectEvent, useRef} from 'react'
import {useAppSelector} from '#/data/store/hooks'
import {hasNetwork, isInView} from '#/data/store/selectors'
import {steadyNow} from '#/platform/clock/clock'

/** Delays between retries; the last one repeats. The first one applies when the network or the user has just returned. */
const BACKOFF_SECONDS = [0, 5, 15, 30, 60]
/** The backoff restarts only if the data was there for this long. Otherwise a connection that always breaks at once would be retried too often. */
const RESET_AFTER_MS = 30_000

/**
 * Retries with a backoff for as long as data is missing, there is a network and the user may be looking. Retries at once when the network or
 * the user returns. `request` resolves when its attempt has ended, also if it has failed.
 */
export function useRetry(isMissing: boolean, request: () => Promise<unknown>) {
  // `hasNetwork` rather than `isOnline`: a retry may succeed on a network that is too slow for other things.
  const canRetry = useAppSelector(state => hasNetwork(state) && isInView(state))
  const retry = useEffectEvent(request)
  const next = useRef(1)
  const foundAt = useRef<number | null>(null)

  useEffect(() => {
    if (!isMissing) {
      foundAt.current ??= steadyNow()
      return
    }
    if (foundAt.current !== null && steadyNow() - foundAt.current >= RESET_AFTER_MS) next.current = 1
    foundAt.current = null
    if (!canRetry) {
      next.current = 0
      return
    }
    let timer: ReturnType<typeof setTimeout>
    let isCancelled = false
    const schedule = () => {
      timer = setTimeout(attempt, (BACKOFF_SECONDS[next.current] ?? 0) * 1000)
    }
    const attempt = async () => {
      next.current = Math.min(next.current + 1, BACKOFF_SECONDS.length - 1)
      await retry()
      if (!isCancelled) schedule()
    }
    schedule()
    return () => {
      isCancelled = true
      clearTimeout(timer)
    }
  }, [isMissing, canRetry])
}

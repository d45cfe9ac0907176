import {useEffect, useEffectEvent, useRef} from 'react'
import {useAppSelector} from '#/data/store/hooks'
import {hasNetwork, isInView} from '#/data/store/selectors'
import {steadyNow} from '#/platform/clock/clock'

/** Seconds before each repetition; from the last one on it stays at that. The first one is for a network that has just come back. */
const PAUSES = [0, 5, 15, 30, 60]
/** What goes again sooner, like a connection that each time breaks off at once, was never there. */
const LASTING_MS = 30_000

/**
 * Asks again for what could not be loaded, for as long as it is missing and somebody may be looking: after a while, less and less often,
 * and at once when the network or the listener returns. `ask` completes when its attempt has ended, well or badly.
 */
export function useRetry(isMissing: boolean, ask: () => Promise<unknown>) {
  // A network that is too slow for other things is worth a try.
  const mayAsk = useAppSelector(state => hasNetwork(state) && isInView(state))
  const retry = useEffectEvent(ask)
  const next = useRef(1)
  const foundAt = useRef<number | null>(null)

  useEffect(() => {
    if (!isMissing) {
      foundAt.current ??= steadyNow()
      return
    }
    if (foundAt.current !== null && steadyNow() - foundAt.current >= LASTING_MS) next.current = 1
    foundAt.current = null
    if (!mayAsk) {
      next.current = 0
      return
    }
    let timer: ReturnType<typeof setTimeout>
    let isEnded = false
    const wait = () => {
      timer = setTimeout(repeat, (PAUSES[next.current] ?? 0) * 1000)
    }
    const repeat = async () => {
      next.current = Math.min(next.current + 1, PAUSES.length - 1)
      await retry()
      if (!isEnded) wait()
    }
    wait()
    return () => {
      isEnded = true
      clearTimeout(timer)
    }
  }, [isMissing, mayAsk])
}

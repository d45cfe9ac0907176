import {useCallback, useEffect, useRef, useState} from 'react'
import {errorText, warn} from '#/core/logger/logger'
import {latestOnly} from '#/platform/async/staleResponses'
import {useRetry} from './useRetry'

/**
 * What `ask` gives: undefined until it is here, null when it could not be had. It is then asked for again by itself, and by `retry`,
 * which completes when that attempt has ended. Another `ask` begins anew, and late answers to the former one are dropped. Without one
 * nothing is asked.
 */
export function useAsyncData<Answer>(ask: (() => Promise<Answer | null>) | null) {
  const [{asked, answer}, setState] = useState<{asked: typeof ask; answer?: Answer | null}>({asked: ask})
  if (asked !== ask) setState({asked: ask})
  const [attempts] = useState(latestOnly)
  /** Whoever waited for something else before asking again may come back to a screen that has gone, and its listener with it. */
  const isHere = useRef(false)

  const retry = useCallback(async () => {
    if (!ask || !isHere.current) return
    const counts = attempts.begin()
    const found = await ask().catch((failure: unknown) => {
      if (counts()) warn('useAsyncData', {error: errorText(failure)})
      return null
    })
    if (counts()) setState({asked: ask, answer: found})
  }, [ask, attempts])
  useEffect(() => {
    isHere.current = true
    void retry()
    return () => {
      isHere.current = false
      attempts.end()
    }
  }, [retry, attempts])
  useRetry(answer === null, retry)

  return {answer, retry}
}

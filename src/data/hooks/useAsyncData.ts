import {useCallback, useEffect, useRef, useState} from 'react'
import {errorText, warn} from '#/core/logger/logger'
import {latestOnly} from '#/platform/async/staleResponses'
import {useRetry} from './useRetry'

/**
 * Returns the result of `request` as `data`: undefined while loading, null if it has failed. A failed request is retried automatically, and
 * by `retry`, which resolves when its attempt has ended. A new `request` function starts over, and stale responses to the previous one are
 * ignored: memoize it. Nothing is requested while it is null.
 */
export function useAsyncData<Result>(request: (() => Promise<Result | null>) | null) {
  const [{requested, data}, setState] = useState<{requested: typeof request; data?: Result | null}>({requested: request})
  if (requested !== request) setState({requested: request})
  const [attempts] = useState(latestOnly)
  /** A caller may call `retry` after an `await`, when the component has unmounted and its user has signed out. */
  const isMounted = useRef(false)

  const retry = useCallback(async () => {
    if (!request || !isMounted.current) return
    const isLatest = attempts.begin()
    const result = await request().catch((failure: unknown) => {
      if (isLatest()) warn('useAsyncData', {error: errorText(failure)})
      return null
    })
    if (isLatest()) setState({requested: request, data: result})
  }, [request, attempts])
  useEffect(() => {
    isMounted.current = true
    void retry()
    return () => {
      isMounted.current = false
      attempts.end()
    }
  }, [retry, attempts])
  useRetry(data === null, retry)

  return {data, retry}
}

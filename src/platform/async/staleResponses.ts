// Prevents race conditions: a response that arrives after a newer request has started, or after unmounting, must be ignored.

/**
 * For requests of which only the newest counts. `begin` starts one and makes all earlier ones stale, `watch` starts none, `end` makes all of
 * them stale. `begin` and `watch` return a check for use after an `await`: true until something newer has started or ended.
 */
export function latestOnly() {
  let newest = 0
  const watch = () => {
    const own = newest
    return () => own === newest
  }
  return {
    begin() {
      newest++
      return watch()
    },
    watch,
    end() {
      newest++
    },
  }
}

/** Calls `onValue` or `onError` when the promise settles. Returns a cleanup function for `useEffect`, after which neither is called. */
export function ifStillMounted<Value>(promise: Promise<Value>, onValue: (value: Value) => void, onError?: (error: unknown) => void): () => void {
  let isMounted = true
  promise.then(
    value => {
      if (isMounted) onValue(value)
    },
    onError &&
      (error => {
        if (isMounted) onError(error)
      }),
  )
  return () => {
    isMounted = false
  }
}

/** Shares one pending or fulfilled promise among all callers. A rejection clears it, so that the next call retries. */
export function oncePromise<Result>(create: () => Promise<Result>): () => Promise<Result> {
  let promise: Promise<Result> | undefined
  return () => {
    if (promise) return promise
    promise = create()
    promise.catch(() => {
      promise = undefined
    })
    return promise
  }
}

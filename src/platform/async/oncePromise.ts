/** Whoever asks shares one attempt. Once it has failed, the next to ask begins another. */
export function oncePromise<Result>(begin: () => Promise<Result>): () => Promise<Result> {
  let attempt: Promise<Result> | undefined
  return () => {
    if (attempt) return attempt
    attempt = begin()
    attempt.catch(() => {
      attempt = undefined
    })
    return attempt
  }
}

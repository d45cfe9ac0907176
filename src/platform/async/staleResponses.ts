// Answers that come after something newer has begun, or when nobody waits for them any more, must change nothing.

/**
 * For work of which only the newest counts: `begin` makes all that began earlier outdated, `watch` begins nothing itself, and `end` makes
 * everything outdated. What the first two give tells later whether the work still counts.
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

/** Takes an answer unless it was dropped before. Gives the function that drops it, as an effect returns it. */
export function ifStillMounted<Answer>(answer: Promise<Answer>, take: (answer: Answer) => void, fail?: (failure: unknown) => void): () => void {
  let isWanted = true
  answer.then(
    value => {
      if (isWanted) take(value)
    },
    fail &&
      (failure => {
        if (isWanted) fail(failure)
      }),
  )
  return () => {
    isWanted = false
  }
}

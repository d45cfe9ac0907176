const lastTurns = new Map<string, Promise<unknown>>()

/**
 * Runs the work once everything begun earlier under the name, or under any of the names, has ended, well or badly. Work that takes a turn
 * under its own name would wait for itself.
 */
export function runExclusive<Result>(names: string | readonly string[], work: () => Promise<Result>): Promise<Result> {
  const all = [names].flat()
  const turn = Promise.all(all.map(name => lastTurns.get(name))).then(work)
  const ended = turn
    .catch(() => undefined) // whoever asked for the work hears of it
    .then(() => {
      for (const name of all) if (lastTurns.get(name) === ended) lastTurns.delete(name)
    })
  for (const name of all) lastTurns.set(name, ended)
  return turn
}

const newest = new Map<string, object>()

/**
 * Carries out the newest of several wishes under one name: those that are overtaken while an earlier one is under way are left out.
 * Tells whether none has come since.
 */
export async function runLatest(name: string, work: () => Promise<void>): Promise<boolean> {
  const wish = {}
  const isNewest = () => newest.get(name) === wish
  newest.set(name, wish)
  try {
    await runExclusive(name, async () => (isNewest() ? work() : undefined))
    return isNewest()
  } finally {
    if (isNewest()) newest.delete(name)
  }
}

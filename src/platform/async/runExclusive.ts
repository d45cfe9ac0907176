const lastTasks = new Map<string, Promise<unknown>>()

/**
 * A mutex by name: runs tasks with the same name one at a time, in order, whether the previous one succeeds or fails. A task can lock several
 * names. It must not await another task with its own name: that is a deadlock.
 */
export function runExclusive<Result>(names: string | readonly string[], task: () => Promise<Result>): Promise<Result> {
  const all = [names].flat()
  const result = Promise.all(all.map(name => lastTasks.get(name))).then(task)
  const settled = result
    .catch(() => undefined) // the caller handles the rejection
    .then(() => {
      for (const name of all) if (lastTasks.get(name) === settled) lastTasks.delete(name)
    })
  for (const name of all) lastTasks.set(name, settled)
  return result
}

const newest = new Map<string, object>()

/**
 * Like `runExclusive`, but of the tasks that wait under a name only the newest runs. Returns false when a newer one has followed meanwhile.
 */
export async function runLatest(name: string, task: () => Promise<void>): Promise<boolean> {
  const token = {}
  const isNewest = () => newest.get(name) === token
  newest.set(name, token)
  try {
    await runExclusive(name, async () => (isNewest() ? task() : undefined))
    return isNewest()
  } finally {
    if (isNewest()) newest.delete(name)
  }
}

import {trace} from '#/core/logger/logger'

// Work that must not disturb an animation waits until every open handle is cleared. One handle for each screen name.

/** Some ways end elsewhere than they were meant to, on a screen that knows nothing of the handle. */
const LONGEST_MS = 1000

const HANDLES = new Map<string, ReturnType<typeof setTimeout>>()
let waiting: (() => void)[] = []

function runWaiting() {
  if (HANDLES.size > 0) return
  const due = waiting
  waiting = []
  for (const run of due) run()
}

// On the next turn, so that whoever clears one handle and opens another holds the work back.
const scheduleWaiting = () => setTimeout(runWaiting, 0)

/** Runs once no interaction is open, in the order of the calls; gives the way to call it off. */
export function runAfterInteractions(run: () => void): () => void {
  waiting.push(run)
  scheduleWaiting()
  return () => {
    waiting = waiting.filter(other => other !== run)
  }
}

const isValidIndex = (name: unknown): name is string => typeof name === 'string' && name.trim() !== ''

export function createInteractionHandle(name: string) {
  if (!isValidIndex(name)) return trace(`[createInteractionHandle] Invalid index provided: ${name}`)
  clearTimeout(HANDLES.get(name))
  HANDLES.set(
    name,
    setTimeout(() => clearInteractionHandle(name), LONGEST_MS),
  )
}

export function clearInteractionHandle(name: string) {
  clearTimeout(HANDLES.get(name))
  if (HANDLES.delete(name)) scheduleWaiting()
}

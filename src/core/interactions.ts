import {trace} from '#/core/logger/logger'

// Work that must not disturb an animation waits until every open handle is cleared. One handle for each screen name.

const HANDLES = new Set<string>()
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
  if (isValidIndex(name)) HANDLES.add(name)
  else trace(`[createInteractionHandle] Invalid index provided: ${name}`)
}

export function clearInteractionHandle(name: string) {
  if (HANDLES.delete(name)) scheduleWaiting()
}

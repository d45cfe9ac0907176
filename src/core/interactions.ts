import {trace} from '#/core/logger/logger'

// Defers work that would make an animation stutter until every open handle is cleared. There is one handle per screen name.

/** Navigation can end on another screen than planned, which never clears the handle. */
const TIMEOUT_MS = 1000

const HANDLES = new Map<string, ReturnType<typeof setTimeout>>()
let callbacks: (() => void)[] = []

function runCallbacks() {
  if (HANDLES.size > 0) return
  const due = callbacks
  callbacks = []
  for (const callback of due) callback()
}

// In the next task, so that clearing one handle and opening another right after it doesn't run the callbacks in between.
const scheduleCallbacks = () => setTimeout(runCallbacks, 0)

/** Runs the callback once no interaction is open, in the order of the calls. Returns a function that cancels it. */
export function runAfterInteractions(callback: () => void): () => void {
  callbacks.push(callback)
  scheduleCallbacks()
  return () => {
    callbacks = callbacks.filter(other => other !== callback)
  }
}

const isValidIndex = (name: unknown): name is string => typeof name === 'string' && name.trim() !== ''

export const hasHandle = (name: string): boolean => HANDLES.has(name)

export function createInteractionHandle(name: string) {
  if (!isValidIndex(name)) return trace(`[createInteractionHandle] Invalid index provided: ${name}`)
  clearTimeout(HANDLES.get(name))
  HANDLES.set(
    name,
    setTimeout(() => clearInteractionHandle(name), TIMEOUT_MS),
  )
}

export function clearInteractionHandle(name: string) {
  clearTimeout(HANDLES.get(name))
  if (HANDLES.delete(name)) scheduleCallbacks()
}

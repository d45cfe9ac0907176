// Two questions about time have two answers. "How long ago?" is a difference of `steadyNow()`: the phone's own clock may be set in between.
// "When?" is `serverNow()`, so that the dates of two devices can be compared.

/** Milliseconds by a clock that nobody can set. Android's stops while the phone sleeps: for longer absences use `hasPassed`. */
export const steadyNow = (): number => performance.now()

/** Whether this much time has passed since a `Date.now()`. After a clock was put back nobody knows, and the answer is yes. */
export function hasPassed(ms: number, since: number): boolean {
  const passed = Date.now() - since
  return passed < 0 || passed >= ms
}

const read = (server: number) => ({server, wall: Date.now(), steady: steadyNow()})
let last: ReturnType<typeof read> | undefined
let hasServerAnswered = false

/** Now, in milliseconds, by the servers' clock. */
export function serverNow(): number {
  last ??= read(Date.now())
  // The steady clock falls behind while the phone sleeps, the other one when it is put back.
  return last.server + Math.max(Date.now() - last.wall, steadyNow() - last.steady)
}

/** The same moment as a text, as the server writes it. */
export const serverDate = (): string => new Date(serverNow()).toISOString()

/** Learns from a date that a server wrote between `earliest` and now, by `steadyNow()`. It counts whole seconds. */
export function noteServerTime(date: number, earliest: number): void {
  if (!Number.isFinite(date)) return
  const latest = date + 1000 + steadyNow() - earliest
  last = read(Math.min(Math.max(serverNow(), date), latest))
  hasServerAnswered = true
}

/** At a start, until a server answers: what an earlier run knew of this phone's clock. */
export function assumeClockIsAhead(ms: number): void {
  if (!hasServerAnswered) last = read(Date.now() - ms)
}

// Two questions about time have two answers. "How long ago?" is a difference of `steadyNow()`: the phone's own clock may be set in between.
// "When?" is `serverNow()`, so that the dates of two devices can be compared.

/** Milliseconds by a clock that nobody can set. Android's stops while the phone sleeps: for longer absences use `hasPassed`. */
export const steadyNow = (): number => performance.now()

/** Whether this much time has passed since a `Date.now()`. After a clock was put back nobody knows, and the answer is yes. */
export function hasPassed(ms: number, since: number): boolean {
  const passed = Date.now() - since
  return passed < 0 || passed >= ms
}

const LEAP_MS = 5000

const read = (server: number) => ({server, wall: Date.now(), steady: steadyNow()})
let last: ReturnType<typeof read> | undefined
/** Since a server last told the time: the wall clock went on by itself, because the phone slept or because it was set. Newest first. */
let leaps: {to: number; by: number}[] = []
/** Dates that this phone noted while it was wrong about the time. */
let mistakes: {from: number; to: number; ahead: number}[] = []
let hasServerAnswered = false

/** Now, in milliseconds, by the servers' clock. */
export function serverNow(): number {
  if (!last) assumeClockIsAhead(0)
  if (!last) return Date.now()
  const passed = Date.now() - last.wall
  const leap = passed - (steadyNow() - last.steady)
  if (Math.abs(leap) < LEAP_MS) return last.server + passed
  // The phone slept, or its clock was set. Time does not go back.
  last = read(last.server + (leap > 0 ? passed : passed - leap))
  if (leap > 0) leaps.unshift({to: last.server, by: leap})
  return last.server
}

/** The same moment as a text, as the server writes it. */
export const serverDate = (): string => new Date(serverNow()).toISOString()

/** Learns from a date that a server wrote between `earliest` and now, by `steadyNow()`. It counts whole seconds. */
export function noteServerTime(date: number, earliest: number): void {
  if (!Number.isFinite(date)) return
  const believed = serverNow()
  const latest = date + 1000 + steadyNow() - earliest
  last = read(Math.min(Math.max(believed, date), latest))
  const ahead = believed - last.server
  // A shorter leap was a phone that slept.
  const cause = leaps.find(({by}) => by > ahead - LEAP_MS)
  if (cause && Math.abs(ahead) > LEAP_MS) mistakes.push({from: cause.to, to: believed, ahead})
  leaps = []
  hasServerAnswered = true
}

/** When a date that this phone wrote really was, in milliseconds: it may have been wrong about the time, as an answer has shown since. */
export function correctedTime(date: number): number {
  // Once the time itself gets there, such a date can be a true one.
  if (mistakes.length > 0) mistakes = mistakes.filter(({from, ahead}) => ahead < 0 || serverNow() < from)
  return mistakes.reduce((time, {from, to, ahead}) => (time >= from && time <= to ? time - ahead : time), date)
}

/** At a start, until a server answers: what an earlier run knew of this phone's clock. */
export function assumeClockIsAhead(ms: number): void {
  if (hasServerAnswered) return
  last = read(Date.now() - ms)
  leaps = [{to: last.server, by: Number.POSITIVE_INFINITY}]
}

// Measure durations with `steadyNow()`, because the phone's clock may be set in between. Create dates with `serverNow()`, so that the dates of
// two devices can be compared.

/** Milliseconds of a monotonic clock. On Android it stops while the phone sleeps: for longer durations use `hasPassed`. */
export const steadyNow = (): number => performance.now()

/** Whether `ms` have passed since a `Date.now()`. True if the clock was set back in between, because the duration is then unknown. */
export function hasPassed(ms: number, since: number): boolean {
  const passed = Date.now() - since
  return passed < 0 || passed >= ms
}

const JUMP_MS = 5000

const read = (server: number) => ({server, wall: Date.now(), steady: steadyNow()})
let last: ReturnType<typeof read> | undefined
/** Forward jumps of the wall clock since the last server time: the phone slept, or its clock was set. Newest first. */
let jumps: {to: number; by: number}[] = []
/** Periods in which `serverNow()` was wrong. */
let wrongPeriods: {from: number; to: number; ahead: number}[] = []
let hasServerAnswered = false
let isAwake = false

/** The current time by the server's clock, in milliseconds. */
export function serverNow(): number {
  if (!last) assumeClockIsAhead(0)
  if (!last) return Date.now()
  const passed = Date.now() - last.wall
  const jump = passed - (steadyNow() - last.steady)
  if (Math.abs(jump) < JUMP_MS) return last.server + passed
  // The phone slept, or its clock was set. The result never goes back.
  const mayHaveSlept = jump > 0 && !isAwake
  last = read(last.server + (mayHaveSlept ? passed : passed - jump))
  if (mayHaveSlept) jumps.unshift({to: last.server, by: jump})
  return last.server
}

/** Call when playback starts and stops. A phone that plays doesn't sleep, so if its clock jumps forward, it was set. */
export function noteAwake(isPlaying: boolean): void {
  if (isPlaying === isAwake) return
  serverNow() // for the time until now
  isAwake = isPlaying
}

/** `serverNow()` as an ISO string, like the server's dates. */
export const serverDate = (): string => new Date(serverNow()).toISOString()

/** Syncs with the `Date` header of a response, which has whole seconds. `earliest` is the `steadyNow()` at which the request was sent. */
export function noteServerTime(date: number, earliest: number): void {
  if (!Number.isFinite(date)) return
  const estimate = serverNow()
  const latest = date + 1000 + steadyNow() - earliest
  last = read(Math.min(Math.max(estimate, date), latest))
  const ahead = estimate - last.server
  // A smaller jump means that the phone slept.
  const cause = jumps.find(({by}) => by > ahead - JUMP_MS)
  if (cause && Math.abs(ahead) > JUMP_MS) wrongPeriods.push({from: Math.floor(cause.to), to: estimate, ahead}) // dates have whole milliseconds
  jumps = []
  hasServerAnswered = true
}

/** Corrects a date from an earlier `serverNow()`, if a response has shown since that the clock was wrong. In milliseconds. */
export function correctedTime(date: number): number {
  // Once the real time reaches such a period, dates in it can be correct.
  if (wrongPeriods.length > 0) wrongPeriods = wrongPeriods.filter(({from, ahead}) => ahead < 0 || serverNow() < from)
  return wrongPeriods.reduce((time, {from, to, ahead}) => (time >= from && time <= to ? time - ahead : time), date)
}

/** Restores the clock's offset from the last run at startup. Ignored once a server has responded. */
export function assumeClockIsAhead(ms: number): void {
  if (hasServerAnswered) return
  last = read(Date.now() - ms)
  jumps = [{to: last.server, by: Number.POSITIVE_INFINITY}]
}

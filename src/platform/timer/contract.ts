/** Timers for what goes on in the background. Android holds the system's own back there, so they run with the player's clock as well. */
export type Timer = {
  setInterval(cb: () => void, ms: number): number
  clearInterval(handle: number): void
  setTimeout(cb: () => void, ms: number): number
  clearTimeout(handle: number | undefined): void
  wait(ms: number): Promise<void>
  beat(): void // runs whatever is due
  beatWith(clock: (isNeeded: boolean) => void): void // told when the first timer begins, and when the last one has ended
  idCounter: number
}

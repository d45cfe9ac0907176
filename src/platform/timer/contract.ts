/** Timers for what goes on in the background. Android holds the system's own back there, so they run with the player's clock as well. */
export type Timer = {
  setInterval(cb: () => void, ms: number): number
  clearInterval(handle: number): void
  setTimeout(cb: () => void, ms: number): number
  clearTimeout(handle: number | undefined): void
  wait(ms: number): Promise<void>
  beat(): void // runs whatever is due
  beatWith(clock: (seconds: number) => void): void // told how soon the next beat is needed; 0: not at all
  idCounter: number
}

/** Timers for what goes on in the background. Android holds the system's own back there, while the player's and the receiver's events still arrive. */
export type Timer = {
  setInterval(cb: () => void, ms: number): number
  clearInterval(handle: number): void
  setTimeout(cb: () => void, ms: number): number
  clearTimeout(handle: number | undefined): void
  wait(ms: number): Promise<void>
  beat(): void // with each of those events: runs whatever is due
  idCounter: number
}

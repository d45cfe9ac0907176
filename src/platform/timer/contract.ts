/** Timers that also run in the background. Android pauses `setTimeout` and `setInterval` there, so the player's time events run these too. */
export type Timer = {
  setInterval(cb: () => void, ms: number): number
  clearInterval(handle: number): void
  setTimeout(cb: () => void, ms: number): number
  clearTimeout(handle: number | undefined): void
  wait(ms: number): Promise<void>
  beat(): void // called by the player: runs what is due
  beatWith(clock: (seconds: number) => void): void // called with the time until the next beat is needed, 0 for never
  idCounter: number
}

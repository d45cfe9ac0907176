/** Timers that also run in the background. Android pauses `setTimeout` and `setInterval` there, so the player's time events also run due timers. */
export type Timer = {
  setInterval(cb: () => void, ms: number): number
  clearInterval(handle: number): void
  setTimeout(cb: () => void, ms: number): number
  clearTimeout(handle: number | undefined): void
  wait(ms: number): Promise<void>
  beat(): void // called by the player on each time event: runs the due timers
  beatWith(clock: (seconds: number) => void): void // subscribes the player to the time until the next beat is needed; 0: none
  idCounter: number
}

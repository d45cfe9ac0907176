export type Timer = {
  setInterval(cb: () => void, ms: number): number
  clearInterval(handle: number): void
  wait(ms: number): Promise<void>
  beat(): void // from the player's time events: runs whatever is due, also in the background
  idCounter: number
}

export type Timer = {
  setInterval(cb: () => void, ms: number): number
  clearInterval(handle: number): void
  stopService(): void
  beat(): void // from the player's time events: runs whatever is due
  idCounter: number
}

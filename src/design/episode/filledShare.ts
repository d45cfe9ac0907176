/** How much of a progress bar is filled, in whole per cent: a start always shows, and the last two per cent count as done. */
export function filledShare(percent: unknown): number {
  if (!percent || !Number.isFinite(percent)) return 0
  const share = Math.round(Math.max(1, percent as number))
  return share > 98 ? 100 : share
}

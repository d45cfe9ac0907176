/** The filled part of a progress bar in whole per cent: at least 1 once started, and 100 from 98.5 on. */
export function filledShare(percent: unknown): number {
  if (!percent || !Number.isFinite(percent)) return 0
  const share = Math.round(Math.max(1, percent as number))
  return share > 98 ? 100 : share
}

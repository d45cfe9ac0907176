// Stacking levels among siblings: a higher one draws above a lower one.
export const PLAYER_Z_INDICIES = {MODAL: 100, PLAYER: 20, TOAST: 15, VIDEO_FRAME_HIDDEN: -3} as const

/** The short badge of the plus tier on screen; rows leave this much room for it. */
export const PROMO_BADGE_WIDTH = 28
export const PROMO_BADGE_HEIGHT = 18

/** Size of the short Plus badge. Rows reserve this much space for it. */
export const PROMO_BADGE_WIDTH = 28
export const PROMO_BADGE_HEIGHT = 18

/** The `intensity` for a blur radius of 10 points. */
export const BLUR_INTENSITY = 50

/** A blur of 10 points, in the measure of the blur view. */
export const BLUR_INTENSITY = 50

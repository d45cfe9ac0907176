// The space that screens leave free at the bottom, in points.
export const MINIPLAYER_HEIGHT = 69
export const BOTTOMNAV_HEIGHT = 83
export const BOTTOMNAV_AND_MINIPLAYER_HEIGHT = MINIPLAYER_HEIGHT + BOTTOMNAV_HEIGHT

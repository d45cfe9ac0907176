/** Every stack of a tab draws its screens without header and animation. */
export const tabStackOptions = {headerShown: false, animation: 'none'} as const

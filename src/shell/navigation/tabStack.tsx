import {colors} from '#/design/tokens/colors'
import {loadedScreen} from './loadedView'

/** Every stack of a tab draws its screens without animation. Behind a screen that is still to arrive lies another tab. */
export const tabStackOptions = {animation: 'none', contentStyle: {backgroundColor: colors.PrimaryBackground}} as const

// The pages that each tab can open. No first screen needs them.
export const ShowScreen = loadedScreen(async () => (await import('./later')).ShowScreen)
export const EpisodeScreen = loadedScreen(async () => (await import('./later')).EpisodeScreen)

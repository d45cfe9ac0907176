import {colors} from '#/design/tokens/colors'
import {loadedScreen} from './loadedView'

/** Options of the stack in each tab. The background hides the other tabs behind a screen that is still loading. */
export const tabStackOptions = {animation: 'none', contentStyle: {backgroundColor: colors.PrimaryBackground}} as const

// Screens that every tab can open, lazy-loaded.
export const ShowScreen = loadedScreen(async () => (await import('./later')).ShowScreen)
export const EpisodeScreen = loadedScreen(async () => (await import('./later')).EpisodeScreen)

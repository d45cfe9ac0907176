// Names of screens, lists and rows, shared by both cars.

export const CARPLAY_SCREEN = 'CarPlay'
export const CARPLAY_SCREEN_SHOW = 'CarPlay Show'
export const CARPLAY_SCREEN_SEASON = 'CarPlay Season'
export const CARPLAY_SCREEN_CURATED_MIX = 'CarPlay Curated Mix'
export const CARPLAY_SCREEN_NOW_PLAYING = 'CarPlay Now Playing'
export const CARPLAY_SCREEN_CONTENT_COLLECTION = 'CarPlay Content Collection'
export const ANDROID_AUTO_SCREEN = 'Android Auto'

export const CONTINUE_LISTENING_TITLE = 'Continue Listening'
export const NEW_EPISODES_TITLE = 'New Episodes from My Shows'
/** The row that CarPlay shows as images side by side. */
export const LIST_IMAGE_ROW_TITLE = 'New & Featured'

/** Episodes per list, unless the configuration says otherwise. */
export const CARPLAY_ROW_LIMIT = 100
export const CARPLAY_SORT_DESC = 'DESC'
export const CARPLAY_SORT_ASC = 'ASC'

/** What an entry opens when it is selected. */
export const ITEM_TYPE = {
  SEASON: 'season',
  SERIES: 'series',
  SERIES_WITH_SEASONS: 'seriesWithSeasons',
  EPISODE: 'episode',
  CURATED_MIX: 'curatedMix',
} as const

export type EmptyMessage = {title: string; subtitle: string}

export const NO_DOWNLOADS: EmptyMessage = {title: '', subtitle: 'No Downloads Available'}

/** Returns the text shown in an empty list. */
export function getEmptyMessage({isLoading = false, isOffline = false} = {}): EmptyMessage {
  if (isOffline) return {title: 'Content not available', subtitle: 'You may be offline. You can still play content on the Downloads tab.'}
  return isLoading ? {title: 'Loading...', subtitle: 'Please wait'} : {title: '', subtitle: 'No Shows Available'}
}

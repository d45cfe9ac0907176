// What CarPlay needs at app start, before the lists are loaded.

export const CARPLAY_SCREEN_HOME = 'CarPlay Home'
const CARPLAY_SCREEN_MY_SHOWS = 'CarPlay My Shows'
const CARPLAY_SCREEN_DOWNLOADS = 'CarPlay Downloads'

export const TEMPLATE_PREFIX = {
  HOME: 'cphome',
  SHOWS: 'cpshows',
  DOWNLOADS: 'cpdownloads',
  MIXED: 'cpshared',
  SERIES: 'cpseasons',
  NOWPLAYINGSERIES: 'cpnew',
} as const

/** The tabs of CarPlay, in order. */
export const TABS = {
  home: {prefix: TEMPLATE_PREFIX.HOME, label: 'home', title: 'Home', tabSymbol: 'house.fill', screen: CARPLAY_SCREEN_HOME},
  shows: {prefix: TEMPLATE_PREFIX.SHOWS, label: 'shows', title: 'My Shows', tabSymbol: 'headphones', screen: CARPLAY_SCREEN_MY_SHOWS},
  downloads: {prefix: TEMPLATE_PREFIX.DOWNLOADS, label: 'downloads', title: 'Downloads', tabSymbol: 'arrow.down.circle', screen: CARPLAY_SCREEN_DOWNLOADS},
} as const

/** Returns random digits, so that the IDs of CarPlay templates are unique. */
export const generateCarPlayId = (): string => Math.random().toFixed(16).slice(2)

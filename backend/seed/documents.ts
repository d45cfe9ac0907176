/*
 * Builds two plain objects: the application's settings, with the home page wordmarks among them,
 * and the modes enabled for the region. Page and image addresses start with `settings.publicUrl`.
 * A wordmark's `value` is also a key of `site_mode.mapping`, so a value changed in one place must
 * be changed in the other.
 */
import {wordmarkSize} from '../src/artwork/brand.ts'
import {now} from '../src/clock.ts'
import {settings} from '../src/settings.ts'

// The two configuration documents that the application fetches at start. They contain only what differs from its defaults.

const page = (path: string) => `${settings.publicUrl}/pages/${path}`
/**
 * `id` and `plus` select both the file and its size, so the two stay matched: ('kids', true) gives
 * an address ending in `wordmark-kids-plus.png`, with the size for the same pair.
 */
const logo = (id: string, plus: boolean) => ({
  uri: `${settings.publicUrl}/brimola/image/upload/v1/app/wordmark-${id}${plus ? '-plus' : ''}.png`,
  ...wordmarkSize(id, plus),
})

/**
 * `more` is spread last, so it overrides the defaults: Kids replaces the empty genre, and Open
 * Window turns 'filter' into 'deeplink'.
 */
const wordmark = (name: string, value: string, image: string, more: object = {}) => ({
  name,
  type: 'filter',
  value,
  visibility: 'all',
  genre: '',
  image: logo(image, false),
  imagePlus: logo(image, true),
  ...more,
})

/** A link in the list of home pages. The application shows it only if its site mode is enabled. */
const LINK = 'brimola://series/1006'

/**
 * This is a function so that the clock is read at each call: in 2031 the statistics year is 2030.
 */
export const configuration = () => ({
  settings: {
    ping_check: {timeout: 1500, interval: 30_000, ipv4: new URL(settings.publicUrl).host, limit: 700},
    wordmark_list: [
      wordmark('All Content', 'home', 'all-content'),
      wordmark('Kids', 'home-kids', 'kids', {genre: 'kids-family'}),
      wordmark('Velmora', 'home-velmora', 'velmora', {genre: 'velmora', visibility: 'brimolaPlus'}),
      wordmark('Dunmarch', 'home-dunmarch', 'dunmarch', {genre: 'dunmarch'}),
      wordmark('Open Window', LINK, 'open-window', {type: 'deeplink'}),
    ],
    site_mode: {
      siteModeEnabled: true,
      mapping: {home: 'HOME', 'home-kids': 'KIDS_MODE', 'home-velmora': 'VELMORA', 'home-dunmarch': 'DUNMARCH', [LINK]: 'HOME'},
      defaultModes: ['HOME'],
    },
    video: {
      enabled: true,
      showBetaTag: true,
      alternativeHlsDownloadDomains: ['/media/stream/'],
      preferredDownloadBitrate: 3_000_000,
      maxHttpConn: 2,
      taskRefillSize: 6,
      taskRefillLimit: 3,
    },
    // The last full year.
    new_listening_stats: {year: new Date(now()).getFullYear() - 1},
    forgot_password_urls: {DEV: page('password-reset'), STAGE: page('password-reset'), PROD: page('password-reset')},
    privacy_policy_url: page('privacy'),
    terms_of_service_url: page('terms'),
    third_party_software_url: page('third-party-software'),
    accessibility_url: page('accessibility'),
    support_url: page('support'),
  },
})

/**
 * The names must match values in `site_mode.mapping`.
 */
export const region = () => ({enabledModes: ['KIDS_MODE', 'VELMORA'], browsingRegion: 'US'})

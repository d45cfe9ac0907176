import {SKIP_SECONDS} from '#/platform/player/timeSteps'
import {AMPLITUDE_API_KEY, REST_ENDPOINT, SERVICES_URL} from '../env'
import {hostedPicture, IMAGE_ACCOUNT, listeningStatsShare, newListeningStatsShare, page} from './links'
import * as texts from './texts'

type Picture = {uri: string; width: number; height: number}

/** An entry of the home-page selector. */
export type WordmarkRecord = {
  name: string
  type: string
  value: string
  visibility?: 'all' | 'brimolaPlus' | 'free'
  genre?: string
  image?: Picture
  imagePlus?: Picture
}

type SearchIndices = {series_index?: string; season_index?: string; episode_index?: string; curatedmix_index?: string}

const allContentWordmark: WordmarkRecord = {
  name: 'All Content',
  type: 'filter',
  value: 'home',
  visibility: 'all',
  image: {uri: hostedPicture('app/wordmark-all-content.png'), width: 109, height: 16},
  imagePlus: {uri: hostedPicture('app/wordmark-all-content-plus.png'), width: 122, height: 16},
}

/** Read-only defaults. The stored configuration, then the remote one, override whole top-level keys. */
export const defaultConfig = {
  audioplayer_playback_speeds: [0.5, 0.75, 1, 1.25, 1.5, 1.75, 2],
  audioplayer_save_progress_interval_seconds: 30,
  audioplayer_skip_back_seconds: SKIP_SECONDS.back as number,
  audioplayer_jump_ahead_seconds: SKIP_SECONDS.forward as number,
  audioplayer_offline_continuous_playback: true,
  error_messages: texts.errorMessages,
  forgot_password_urls: {DEV: page('password-reset'), STAGE: page('password-reset'), PROD: page('password-reset')},
  onboarding: texts.onboarding,
  third_party_logins: {google_sign_in: true, apple_sign_in: true, amazon_sign_in: true, linking_enabled: true},
  share_link_og_tags_enabled: true,
  cloudinary_account_name: IMAGE_ACCOUNT,
  network_check_timeout_ms: 7000,
  offline_buffer_duration_ms: 5000,
  reachability_url: '',
  home_all_series_image: hostedPicture('app/all-podcasts.png'),
  kids_all_series_image_br: hostedPicture('app/all-podcasts-kids.png'),
  home_screen_new_episodes_display_limit: 12,
  superfan: {badge_image: hostedPicture('app/superfan-badge.png')},
  use_new_listening_stats_screen: false,
  listening_stats: {
    enabled: true,
    year: null as number | null,
    header_image: hostedPicture('app/listening-stats-banner.png'),
    header_border_radius: 30,
    header_border_width: 2,
    header_border_color: '#06B9C0',
    promotional_text: 'Share your sticker on social media and tag @brimola for a chance to win a free year of Brimola+!',
    share: listeningStatsShare,
  },
  new_listening_stats: {
    year: 2024,
    promotional_text: 'Share your sticker on social media and tag @brimola for a chance to win a free year of Brimola+! Must be following us to qualify.',
    fallback_image: hostedPicture('app/show.png'),
    highlights_first_fallback_image: hostedPicture('app/highlight-1.png'),
    highlights_second_fallback_image: hostedPicture('app/highlight-2.png'),
    share: newListeningStatsShare,
  },
  privacy_policy_button: 'Privacy Policy',
  privacy_policy_url: page('privacy'),
  terms_of_service_button: 'Terms of Service',
  terms_of_service_url: page('terms'),
  third_party_software_button: 'Third-Party Software',
  third_party_software_url: page('third-party-software'),
  accessibility_button: 'Accessibility',
  accessibility_url: page('accessibility'),
  pn_service_enabled: true,
  promo_badge: texts.promoBadge,
  support_email: 'support@brimola.example',
  support_url: page('support'),
  delete_account: texts.deleteAccount,
  ad_consent: texts.adConsent,
  cookie_consent: texts.cookieConsent,
  atmos_warning_modal: texts.atmosWarningModal,
  atmos_info_modal: texts.atmosInfoModal,
  restricted_battery_modal: texts.restrictedBatteryModal,
  video_wifi_only_modal: texts.videoWifiOnlyModal,
  video_first_download_modal: texts.videoFirstDownloadModal,
  audio_only_download_modal: texts.audioOnlyDownloadModal,
  video_go_online_modal: texts.videoGoOnlineModal,
  carplay: {...texts.carplay, listCounts: {episodeListCount: 100, seasonListCount: 150, dynamicListCount: 12, showsListCount: 200}},
  filter_languages: [
    {key: 'English', code: 'en'},
    {key: 'Español', code: 'es'},
    {key: 'Deutsch', code: 'de'},
    {key: '한국어', code: 'ko'},
    {key: '日本語', code: 'ja'},
    {key: 'Français', code: 'fr'},
    {key: 'हिन्दी', code: 'hi'},
    {key: 'Português', code: 'pt'},
  ],
  wordmark_list: [allContentWordmark],
  site_mode: {
    siteModeEnabled: true,
    mapping: {home: 'HOME', 'home-kids': 'KIDS_MODE', 'home-velmora': 'VELMORA', 'home-dunmarch': 'DUNMARCH'} as Record<string, string>,
    defaultModes: ['HOME'],
  },
  search: {limit: 50},
  continue_listening: {num_initial_episodes: 5},
  app_mode_flag_enabled: false,
  alexa: texts.alexa,
  analytics: {amplitude_api_key: AMPLITUDE_API_KEY, mux: {enable: true, include_audio: true}},
  autocomplete: {
    default: 'production_contents_query_suggestions',
    disabled: ['KIDS_MODE'],
    hits_per_page: 5,
    modeIndices: {KIDS_MODE: 'production_contents_query_suggestions'} as Record<string, string>,
  },
  algolia: {
    default_index: 'production_contents',
    series_index: 'production_series_contents',
    season_index: 'production_season_contents',
    episode_index: 'production_episode_contents',
    curatedmix_index: 'production_curatedmix_contents',
    modeIndices: {
      KIDS_MODE: {
        series_index: 'production_kids_series_contents',
        season_index: 'production_kids_season_contents',
        episode_index: 'production_kids_episode_contents',
        curatedmix_index: 'production_kids_curatedmix_contents',
      },
    } as Record<string, SearchIndices>,
  },
  ping_check: {timeout: 1500, interval: 30000, ipv4: SERVICES_URL || REST_ENDPOINT, limit: 700},
  video: {
    enabled: true,
    showBetaTag: true,
    alternativeHlsDownloadDomains: ['/media/stream/', '.mux.com'],
    preferredDownloadBitrate: 3000000,
    maxHttpConn: 2,
    taskRefillSize: 6,
    taskRefillLimit: 3,
  },
  abr: {preferredLowBitrate: 400000, preferredMidBitrate: 3000000, preferredHighBitrate: 6000000},
  discovery: {numberedRowLimit: 100, unnumberedRowLimit: 100},
  specific_cloudinary_widths: false,
  android_auto: texts.androidAuto,
}

// An object from the remote configuration may lack any property, so code that needs one has its own fallback.
type DeepPartial<Value> = Value extends readonly unknown[] ? Value : Value extends object ? {[Name in keyof Value]?: DeepPartial<Value[Name]>} : Value

/** The current configuration: the defaults with the stored and remote overrides. */
export type BrimolaConfig = {[Key in keyof typeof defaultConfig]: DeepPartial<(typeof defaultConfig)[Key]>} & {
  /** Part of the test id of the marketing card carousel. Has no default. */
  braze_content_cards_label?: string
}

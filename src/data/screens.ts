import type {NativeStackScreenProps} from '@react-navigation/native-stack'
import type {Episode, IdentityProvider, Series} from '#/data/content/records'

// Names and parameters of all screens. Analytics events contain the names too.
export const SCREEN_HOME = 'Home'
export const SCREEN_SEARCH = 'Search'
export const SCREEN_SEARCH_COLLECTION = 'Collection Room'
export const SCREEN_LIBRARY_DOWNLOADS = 'My Library - Downloads'
export const SCREEN_LIBRARY_MY_SHOWS = 'My Library - My Shows'
export const SCREEN_PLAYER = 'Full Screen Player'
export const SCREEN_EPISODE = 'Episode'
export const SCREEN_SHOW = 'Show'
export const SCREEN_BROWSE = 'Browse'
export const SCREEN_SETTINGS = 'Settings Modal'
export const SCREEN_SETTINGS_MAIN = 'Settings Screen'
export const SCREEN_SETTINGS_MY_ACCOUNT = 'My Account'
export const SCREEN_SETTINGS_LISTENING_STATS = 'Listening Stats'
export const SCREEN_SETTINGS_DELETE_ACCOUNT = 'Delete Account'
export const SCREEN_SETTINGS_AD_CONSENT = 'Ad Consent'
export const SCREEN_SIGNUP_BROWSE_BY_POPULARITY = 'BrowseByPopularity'
export const SCREEN_SIGNUP_EMAIL = 'Email'
export const SCREEN_SIGNUP_NAME = 'Name'
export const SCREEN_SIGNUP_OPTIONAL_INFO = 'OptionalInfo'
export const SCREEN_AUTH = 'Auth'
export const SCREEN_AUTH_LANDING = 'Landing'
export const SCREEN_AUTH_SIGNIN_OPTIONS = 'SignInOptions'
export const SCREEN_AUTH_SIGNIN_EMAIL = 'SignInEmail'
export const SCREEN_AUTH_SIGNIN = 'SignIn'
export const SCREEN_AUTH_SIGNUP = 'SignUp'
export const SCREEN_AUTH_LOADING = 'AuthLoading'
export const SCREEN_3P_CONFIRM = 'ThirdPartyConfirm'
export const SCREEN_3P_EXISTING_ACCOUNT = 'ExistingAccount'
export const SCREEN_3P_EXISTING_ACCOUNT_WITH_LOGIN = 'ExistingAccountWithLogin'
export const SCREEN_3P_RETURN_TO_LOGIN = 'ReturnToLogin'
export const SCREEN_3P_ACCOUNT_LINK_SUCCESS = 'AccountLinkSuccess'
export const SCREEN_3P_LOGGED_IN_SUCCESS_THIRD_PARTY = 'LoggedInSuccessThirdParty'
export const SCREEN_3P_LOADING = 'ThirdPartyLoading'
export const SCREEN_ALEXA = 'Alexa'
export const SCREEN_ALEXA_LINK = 'AlexaLink'
export const SCREEN_ALEXA_LOADING = 'AlexaLoading'
export const SCREEN_APP = 'App'
export const SCREEN_HERO_VIDEO_PLAYER = 'Hero Video Player'

export const TAB_HOME = 'HomeTab'
export const TAB_SEARCH = 'SearchTab'
export const TAB_LIBRARY = 'LibraryTab'
export const TAB_LIBRARY_LIBRARY = 'Library'
export const TAB_LIBRARY_MY_SHOWS = 'myShows'
export const TAB_LIBRARY_DOWNLOADS = 'downloads'

// The tabs of a show's page, and those of search results.
export const TAB_EPISODES = 0
export const TAB_CURATED_MIXES = 1
export const TAB_EXTRAS = 2
export const SEARCH_TAB_SHOWS = 0
export const SEARCH_TAB_EPISODES = 1

export type TabName = typeof TAB_HOME | typeof TAB_SEARCH | typeof TAB_LIBRARY

export type ShowRouteParams = {
  /** A number when opened from a link. */
  seriesID?: string | number | null
  /** Used if there is no id. */
  slug?: string | null
  series?: Series | null
  defaultTabIndex?: number
  /** Set by the screen itself when the user presses a tab. Never part of a link. */
  pressedTab?: number
  /** Also updated when the user selects another season. */
  selectedSeason?: string
  /** Also updated when the user selects another playlist. */
  curatedMixId?: string
}

export type EpisodeRouteParams = {
  episodeID?: string | null
  /** Rendered at once, without a request. */
  episode?: Episode | null
  isCuratedMix?: boolean
  curatedMixId?: string | null
}

export type SearchParams = {
  /** A query to run at once. */
  searchparams?: string
  defaultTabIndex?: number
}

export type ProviderLoginParams = {
  providerTokenParam: string
  thirdPartyNameParam: 'Google' | 'Apple' | 'Amazon'
  fullNameParam?: string | null
  emailFromProviderParam?: string | null
}

/** The provider that the user has logged in with. */
type LinkableProviderParams = {provider: ProviderLoginParams['thirdPartyNameParam']; providerTokenParam: string}

export type AlexaLinkParams = {redirectUri: string; alexaState: string; alexaScope: string; clientID: string}

type None = undefined
/** Opens a screen of a nested navigator. With `initial: false` the navigator's first screen is below it in the stack, even if it was never opened. */
type Into<Name extends keyof ScreenParams> = {[One in Name]: {screen: One; params?: ScreenParams[One]; pop?: boolean; initial?: false}}[Name]

type InEveryTab = typeof SCREEN_SHOW | typeof SCREEN_EPISODE

/** The parameters of each screen. They type-check every `navigate` call and every deep link. */
export type ScreenParams = {
  [SCREEN_APP]: Into<TabName> | None
  [TAB_HOME]: Into<InEveryTab | typeof SCREEN_HOME | typeof SCREEN_BROWSE> | None
  [TAB_SEARCH]: Into<InEveryTab | typeof SCREEN_SEARCH | typeof SCREEN_SEARCH_COLLECTION> | None
  [TAB_LIBRARY]: Into<InEveryTab | typeof TAB_LIBRARY_LIBRARY> | None

  [SCREEN_HOME]: None
  [SCREEN_BROWSE]: None
  [SCREEN_SHOW]: ShowRouteParams | None
  [SCREEN_EPISODE]: EpisodeRouteParams | None
  [SCREEN_SEARCH]: SearchParams | None
  [SCREEN_SEARCH_COLLECTION]: {id: string}
  [TAB_LIBRARY_LIBRARY]: Into<typeof TAB_LIBRARY_MY_SHOWS | typeof TAB_LIBRARY_DOWNLOADS> | None
  [TAB_LIBRARY_MY_SHOWS]: None
  /** `animationEnabled` false: the tab is there at once, without sliding in. */
  [TAB_LIBRARY_DOWNLOADS]: {animationEnabled?: boolean | null} | None

  [SCREEN_SETTINGS]:
    | Into<
        | typeof SCREEN_SETTINGS_MAIN
        | typeof SCREEN_SETTINGS_MY_ACCOUNT
        | typeof SCREEN_SETTINGS_LISTENING_STATS
        | typeof SCREEN_SETTINGS_DELETE_ACCOUNT
        | typeof SCREEN_SETTINGS_AD_CONSENT
      >
    | None
  [SCREEN_SETTINGS_MAIN]: None
  [SCREEN_SETTINGS_MY_ACCOUNT]: None
  [SCREEN_SETTINGS_LISTENING_STATS]: None
  [SCREEN_SETTINGS_DELETE_ACCOUNT]: None
  [SCREEN_SETTINGS_AD_CONSENT]: None
  [SCREEN_HERO_VIDEO_PLAYER]: {url?: string | null; metadata?: string | null}
  [SCREEN_ALEXA]: Into<typeof SCREEN_ALEXA_LINK | typeof SCREEN_ALEXA_LOADING> | AlexaLinkParams
  [SCREEN_ALEXA_LINK]: AlexaLinkParams
  [SCREEN_ALEXA_LOADING]: AlexaLinkParams

  [SCREEN_AUTH]:
    | Into<
        typeof SCREEN_AUTH_LANDING | typeof SCREEN_AUTH_SIGNIN_OPTIONS | typeof SCREEN_AUTH_SIGNIN_EMAIL | typeof SCREEN_AUTH_SIGNIN | typeof SCREEN_AUTH_SIGNUP
      >
    | None
  [SCREEN_AUTH_LOADING]: None
  [SCREEN_AUTH_LANDING]: {showDeleteRequestSubmittedModal?: boolean} | None
  [SCREEN_AUTH_SIGNIN_OPTIONS]: {shouldSetLoginEmailPlaceholder?: boolean} | None
  [SCREEN_AUTH_SIGNIN_EMAIL]: None
  /** With parameters, the account is then linked to the provider. */
  [SCREEN_AUTH_SIGNIN]: ({previousScreen: typeof SCREEN_3P_LOGGED_IN_SUCCESS_THIRD_PARTY} & LinkableProviderParams) | None
  [SCREEN_AUTH_SIGNUP]: Into<typeof SCREEN_SIGNUP_NAME> | None
  [SCREEN_SIGNUP_NAME]: None
  [SCREEN_SIGNUP_EMAIL]: None
  [SCREEN_SIGNUP_OPTIONAL_INFO]: None
  [SCREEN_SIGNUP_BROWSE_BY_POPULARITY]: None
  [SCREEN_3P_LOADING]: ProviderLoginParams
  [SCREEN_3P_CONFIRM]: ProviderLoginParams
  [SCREEN_3P_EXISTING_ACCOUNT]: ProviderLoginParams
  [SCREEN_3P_EXISTING_ACCOUNT_WITH_LOGIN]: {emailFromToken?: string | null}
  [SCREEN_3P_ACCOUNT_LINK_SUCCESS]: {provider: ProviderLoginParams['thirdPartyNameParam']}
  [SCREEN_3P_LOGGED_IN_SUCCESS_THIRD_PARTY]: LinkableProviderParams
  /** The provider's name in the back end. */
  [SCREEN_3P_RETURN_TO_LOGIN]: {currentLinkedProvider: IdentityProvider}
}

/** The props of a screen component. */
export type ScreenProps<Name extends keyof ScreenParams> = NativeStackScreenProps<ScreenParams, Name>

declare global {
  namespace ReactNavigation {
    // Types the hooks of the navigation library.
    interface RootParamList extends ScreenParams {}
  }
}

import {APPLE_APP_ID, GOOGLE_PACKAGE_NAME} from '#/core/env'
import {errorText, trace, warn} from '#/core/logger/logger'
import {clearScreen} from '#/data/modal/modal'
import {
  SCREEN_ALEXA,
  SCREEN_ALEXA_LINK,
  SCREEN_EPISODE,
  SCREEN_HOME,
  SCREEN_SEARCH,
  SCREEN_SEARCH_COLLECTION,
  SCREEN_SETTINGS,
  SCREEN_SETTINGS_LISTENING_STATS,
  SCREEN_SHOW,
  TAB_EPISODES,
  TAB_HOME,
  TAB_LIBRARY,
  TAB_LIBRARY_DOWNLOADS,
  TAB_LIBRARY_LIBRARY,
  TAB_LIBRARY_MY_SHOWS,
  TAB_SEARCH,
} from '#/data/screens'
import type {AppThunk} from '#/data/store/rootReducer'
import {refreshRegionInfo, setPersistentWordmark} from '#/home/wordmarks/wordmarkActions'
import {
  defaultWordmarkSelection,
  ingestWordmarksFromConfig,
  isSiteModeEnabledForRegion,
  notEnabledForRegion,
  searchConfigList,
  type Wordmark,
} from '#/home/wordmarks/wordmarks'
import {goToScreenInCurrentTab, openInTabs} from '#/navigation/goTo'
import {clearPendingLink, type PendingLink} from '#/navigation/links/pendingLink'
import {DEEPLINK_ROUTES, getHomeOfLink} from '#/navigation/links/table'
import {setPlayerVisibility} from '#/navigation/playerVisibility'
import type {BrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {latestOnly} from '#/platform/async/staleResponses'
import {share} from '#/platform/share/share'
import {navigateToPlayerWithEpisodeId} from '#/playback/player/entry'

const RATE_AFTER_MS = 500

/** Selects the home page with this value, or the default one if it is not available in the region. */
const selectHome =
  (value?: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const {wordmark_list: configured, site_mode: siteMode} = getState().config
    const list = ingestWordmarksFromConfig(configured)
    const chosen: Wordmark = searchConfigList(list, value) ?? defaultWordmarkSelection(list)
    const isAllowed = () =>
      !siteMode.siteModeEnabled || isSiteModeEnabledForRegion({wordmark: chosen, regionEnabledModes: getState().wordmark.regionEnabledModes, siteMode})
    // On a new device the region is not known yet.
    if (value && !isAllowed() && getState().wordmark.region === null) await dispatch(refreshRegionInfo())
    if (!isAllowed()) notEnabledForRegion(chosen, getState().wordmark.region)
    await dispatch(setPersistentWordmark(isAllowed() ? chosen : defaultWordmarkSelection(list)))
  }

/** Whether a link from outside selects the default home page, because kids mode may hide what it opens. */
const NEEDS_DEFAULT_HOME: Record<PendingLink['route'], boolean> = {
  Home: true,
  Show: true,
  Episode: true,
  Player: true,
  Collection: true,
  Search: false,
  Library: false,
  ListeningStats: false,
  RateTheApp: false,
  Alexa: false,
  Auth: false,
}

/** The home page to select for a link, or null to keep the current one. Links within the app change it only if they name one. */
function getTargetHome(link: PendingLink, hasHome: boolean): {value?: string} | null {
  const value = getHomeOfLink(link)
  if (value || !hasHome) return {value}
  if (link.isFromApp) return null
  const opensCurrentEpisode = link.route === DEEPLINK_ROUTES.PLAYER && !link.navProps
  return NEEDS_DEFAULT_HOME[link.route] && !opensCurrentEpisode ? {} : null
}

const latestLink = latestOnly()

export const followLink =
  (link: PendingLink, navigation: BrimolaNavigation): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const isNewest = latestLink.begin()
    const home = getTargetHome(link, Boolean(getState().wordmark.selectedWordmark))
    if (home) await dispatch(selectHome(home.value))
    clearPendingLink(link)
    if (!isNewest()) return
    dispatch(clearScreen())
    dispatch(openRoute(link, navigation))
  }

/** Fails to compile if a route is not handled. */
const assertNever = (_link: never) => undefined

const openRoute =
  (link: PendingLink, navigation: BrimolaNavigation): AppThunk =>
  (dispatch, getState) => {
    switch (link.route) {
      case DEEPLINK_ROUTES.SHOW:
        // A link to a season names no tab. While its show is open with another one, the season would stay hidden.
        return goToScreenInCurrentTab({navigation, routeName: SCREEN_SHOW, navParams: {defaultTabIndex: TAB_EPISODES, ...link.navProps}})
      case DEEPLINK_ROUTES.EPISODE:
        return goToScreenInCurrentTab({navigation, routeName: SCREEN_EPISODE, navParams: link.navProps})
      case DEEPLINK_ROUTES.PLAYER: {
        const [episodeID] = link.navProps?.episodeID.split('?_branch') ?? []
        if (episodeID) void dispatch(navigateToPlayerWithEpisodeId({episodeID}))
        else if (getState().audioPlayer.currentEpisode) void dispatch(setPlayerVisibility(true))
        return
      }
      case DEEPLINK_ROUTES.RATE_THE_APP:
        return void setTimeout(askForRating, RATE_AFTER_MS)
      case DEEPLINK_ROUTES.LISTENING_STATS:
        return navigation.navigate(SCREEN_SETTINGS, {screen: SCREEN_SETTINGS_LISTENING_STATS})
      case DEEPLINK_ROUTES.LIBRARY: {
        const isDownloads = link.navProps?.tab === `/${TAB_LIBRARY_DOWNLOADS}`
        const params = isDownloads ? ({screen: TAB_LIBRARY_DOWNLOADS, params: {animationEnabled: false}} as const) : ({screen: TAB_LIBRARY_MY_SHOWS} as const)
        return openInTabs(navigation, {screen: TAB_LIBRARY, params: {screen: TAB_LIBRARY_LIBRARY, params, pop: true}})
      }
      case DEEPLINK_ROUTES.ALEXA:
        return link.navProps && navigation.navigate(SCREEN_ALEXA, {screen: SCREEN_ALEXA_LINK, params: link.navProps})
      case DEEPLINK_ROUTES.SEARCH:
        return openInTabs(navigation, {screen: TAB_SEARCH, params: {screen: SCREEN_SEARCH, params: link.navProps, pop: true}})
      case DEEPLINK_ROUTES.COLLECTION:
        return (
          link.navProps &&
          openInTabs(navigation, {screen: TAB_SEARCH, params: {screen: SCREEN_SEARCH_COLLECTION, params: {id: link.navProps.collectionID}, initial: false}})
        )
      case DEEPLINK_ROUTES.HOME:
        return openInTabs(navigation, {screen: TAB_HOME, params: {screen: SCREEN_HOME, pop: true}})
      case DEEPLINK_ROUTES.AUTH: // handled by AuthDeeplinkManager
        return
      default:
        return assertNever(link)
    }
  }

const askForRating = () => {
  trace('Handling RateTheApp Deep Link')
  share.rateApp({appleId: APPLE_APP_ID, googlePackage: GOOGLE_PACKAGE_NAME}).then(
    result => trace(`Rate the app success: ${result}`),
    failure => warn('Rate the app', {error: errorText(failure)}),
  )
}

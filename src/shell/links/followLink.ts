import {afterPaint} from '#/core/afterPaint'
import {APPLE_APP_ID, GOOGLE_PACKAGE_NAME} from '#/core/env'
import {errorText, trace, warn} from '#/core/logger/logger'
import {clearScreen} from '#/core/modal/modal'
import {newestOnly} from '#/core/order/lateAnswers'
import type {AsyncAction} from '#/data/store/rootReducer'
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
import {doneWith} from '#/navigation/links/pendingLink'
import {DEEPLINK_ROUTES, type ParsedDeeplink} from '#/navigation/links/table'
import {setPlayerVisibility} from '#/navigation/playerVisibility'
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
  TAB_HOME,
  TAB_LIBRARY,
  TAB_LIBRARY_DOWNLOADS,
  TAB_LIBRARY_LIBRARY,
  TAB_LIBRARY_MY_SHOWS,
  TAB_SEARCH,
} from '#/navigation/screens'
import type {BrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {share} from '#/platform/share/share'
import {navigateToPlayerWithEpisodeId} from '#/playback/player/entry'

const RATE_AFTER_MS = 500

/** The configured home page of this value where the region allows it, else the first one. */
const selectHome =
  (value?: string): AsyncAction =>
  async (dispatch, getState) => {
    const {wordmark_list: configured, site_mode: siteMode} = getState().config
    const list = ingestWordmarksFromConfig(configured)
    const chosen: Wordmark = searchConfigList(list, value) ?? defaultWordmarkSelection(list)
    const isAllowed = () =>
      !siteMode.siteModeEnabled || isSiteModeEnabledForRegion({wordmark: chosen, regionEnabledModes: getState().wordmark.regionEnabledModes, siteMode})
    // A device that has just been set up does not know its region yet.
    if (value && !isAllowed() && getState().wordmark.region === null) await dispatch(refreshRegionInfo())
    if (!isAllowed()) notEnabledForRegion(chosen, getState().wordmark.region)
    await dispatch(setPersistentWordmark(isAllowed() ? chosen : defaultWordmarkSelection(list)))
  }

/** The home page that a link asks for, or nothing when it may stay. A show for everybody is not opened among the children's. */
function homeOf(link: ParsedDeeplink, hasHome: boolean): {value?: string} | null {
  if (link.route === DEEPLINK_ROUTES.HOME) return {value: link.navProps?.selectedWordmarkValue ?? link.mode}
  if (link.mode) return {value: link.mode}
  const showsContent =
    link.route === DEEPLINK_ROUTES.SHOW ||
    link.route === DEEPLINK_ROUTES.EPISODE ||
    link.route === DEEPLINK_ROUTES.COLLECTION ||
    (link.route === DEEPLINK_ROUTES.PLAYER && link.navProps)
  return showsContent || !hasHome ? {} : null
}

const followed = newestOnly()

export const followLink =
  (link: ParsedDeeplink, navigation: BrimolaNavigation): AsyncAction =>
  async (dispatch, getState) => {
    const isNewest = followed.begin()
    const formerMode = getState().appMode.mode
    const home = homeOf(link, Boolean(getState().wordmark.selectedWordmark))
    if (home) await dispatch(selectHome(home.value))
    doneWith(link)
    const open = () => {
      if (!isNewest()) return
      dispatch(clearScreen())
      dispatch(openRoute(link, navigation))
    }
    // Another mode takes the Search tab back to its first page, and with it what had been opened there before.
    if (getState().appMode.mode === formerMode) open()
    else afterPaint(open)
  }

/** Does not compile while a route has no destination. */
const leadsNowhere = (_link: never) => undefined

const openRoute =
  (link: ParsedDeeplink, navigation: BrimolaNavigation): AsyncAction<void> =>
  (dispatch, getState) => {
    switch (link.route) {
      case DEEPLINK_ROUTES.SHOW:
        return goToScreenInCurrentTab({navigation, routeName: SCREEN_SHOW, navParams: link.navProps})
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
      case DEEPLINK_ROUTES.AUTH: // for whoever is signed out
        return
      default:
        return leadsNowhere(link)
    }
  }

const askForRating = () => {
  trace('Handling RateTheApp Deep Link')
  share.rateApp({appleId: APPLE_APP_ID, googlePackage: GOOGLE_PACKAGE_NAME}).then(
    result => trace(`Rate the app success: ${result}`),
    failure => warn('Rate the app', {error: errorText(failure)}),
  )
}

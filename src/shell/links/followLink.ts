import {afterPaint} from '#/core/afterPaint'
import {APPLE_APP_ID, GOOGLE_PACKAGE_NAME} from '#/core/env'
import {errorText, trace, warn} from '#/core/logger/logger'
import type {AsyncAction} from '#/data/store/rootReducer'
import {setPersistentWordmark} from '#/home/wordmarks/wordmarkActions'
import {
  defaultWordmarkSelection,
  ingestWordmarksFromConfig,
  isSiteModeEnabledForRegion,
  notEnabledForRegion,
  searchConfigList,
  type Wordmark,
} from '#/home/wordmarks/wordmarks'
import {goToScreenInCurrentTab} from '#/navigation/goTo'
import {setPlayerVisibility} from '#/navigation/playerVisibility'
import {
  type AssistantParams,
  type EpisodeParams,
  SCREEN_ALEXA,
  SCREEN_ALEXA_LINK,
  SCREEN_APP,
  SCREEN_EPISODE,
  SCREEN_HOME,
  SCREEN_SEARCH,
  SCREEN_SEARCH_COLLECTION,
  SCREEN_SETTINGS,
  SCREEN_SETTINGS_LISTENING_STATS,
  SCREEN_SHOW,
  type SearchParams,
  type ShowParams,
  TAB_HOME,
  TAB_LIBRARY,
  TAB_LIBRARY_DOWNLOADS,
  TAB_LIBRARY_LIBRARY,
  TAB_SEARCH,
} from '#/navigation/screens'
import type {BrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {share} from '#/platform/share/share'
import {navigateToPlayerWithEpisodeId} from '#/playback/player/entry'
import {DEEPLINK_ROUTES, type ParsedDeeplink} from './table'

const RATE_AFTER_MS = 500

/** The configured home page of this value where the region allows it, else the first one. */
const selectHome =
  (value?: string): AsyncAction =>
  async (dispatch, getState) => {
    const {config, wordmark} = getState()
    const list = ingestWordmarksFromConfig(config.wordmark_list)
    const chosen: Wordmark = searchConfigList(list, value) ?? defaultWordmarkSelection(list)
    const isAllowed =
      !config.site_mode?.siteModeEnabled ||
      isSiteModeEnabledForRegion({wordmark: chosen, regionEnabledModes: wordmark.regionEnabledModes, siteMode: config.site_mode})
    if (!isAllowed) notEnabledForRegion(chosen, wordmark.region)
    await dispatch(setPersistentWordmark(isAllowed ? chosen : defaultWordmarkSelection(list)))
  }

/** The home page that a link asks for, or nothing when it may stay. A show for everybody is not opened among the children's. */
function homeOf({route, mode, navProps}: ParsedDeeplink, hasHome: boolean): {value?: string} | null {
  if (route === DEEPLINK_ROUTES.HOME) return {value: navProps?.selectedWordmarkValue as string | undefined}
  if (mode) return {value: mode}
  const showsContent =
    route === DEEPLINK_ROUTES.SHOW ||
    route === DEEPLINK_ROUTES.EPISODE ||
    route === DEEPLINK_ROUTES.COLLECTION ||
    (route === DEEPLINK_ROUTES.PLAYER && navProps?.episodeID)
  return showsContent || !hasHome ? {} : null
}

export const followLink =
  (link: ParsedDeeplink, navigation: BrimolaNavigation): AsyncAction =>
  async (dispatch, getState) => {
    const formerMode = getState().appMode.mode
    const home = homeOf(link, Boolean(getState().wordmark.selectedWordmark))
    if (home) await dispatch(selectHome(home.value))
    const open = () => dispatch(openRoute(link, navigation))
    // Another mode rebuilds the tabs, which would take away what had been opened before.
    if (getState().appMode.mode === formerMode) open()
    else afterPaint(open)
  }

const openRoute =
  ({route, navProps = {}}: ParsedDeeplink, navigation: BrimolaNavigation): AsyncAction<void> =>
  (dispatch, getState) => {
    const {navigate} = navigation
    switch (route) {
      case DEEPLINK_ROUTES.SHOW:
        return goToScreenInCurrentTab({navigation, routeName: SCREEN_SHOW, navParams: navProps as ShowParams})
      case DEEPLINK_ROUTES.EPISODE:
        return goToScreenInCurrentTab({navigation, routeName: SCREEN_EPISODE, navParams: navProps as EpisodeParams})
      case DEEPLINK_ROUTES.PLAYER: {
        const [episodeID] = String(navProps.episodeID ?? '').split('?_branch')
        if (episodeID) void dispatch(navigateToPlayerWithEpisodeId({episodeID}))
        else if (getState().audioPlayer.currentEpisode) void dispatch(setPlayerVisibility(true))
        return
      }
      case DEEPLINK_ROUTES.RATE_THE_APP:
        return void setTimeout(askForRating, RATE_AFTER_MS)
      case DEEPLINK_ROUTES.LISTENING_STATS:
        return navigate(SCREEN_SETTINGS, {screen: SCREEN_SETTINGS_LISTENING_STATS})
      case DEEPLINK_ROUTES.LIBRARY: {
        const params = navProps.tab === `/${TAB_LIBRARY_DOWNLOADS}` ? ({screen: TAB_LIBRARY_DOWNLOADS, params: {animationEnabled: false}} as const) : undefined
        return navigate(SCREEN_APP, {screen: TAB_LIBRARY, params: {screen: TAB_LIBRARY_LIBRARY, params}})
      }
      case DEEPLINK_ROUTES.ALEXA:
        return navigate(SCREEN_ALEXA, {screen: SCREEN_ALEXA_LINK, params: navProps as AssistantParams})
      case DEEPLINK_ROUTES.SEARCH:
        return navigate(SCREEN_APP, {screen: TAB_SEARCH, params: {screen: SCREEN_SEARCH, params: navProps as SearchParams, pop: true}})
      case DEEPLINK_ROUTES.COLLECTION:
        return navigate(SCREEN_APP, {screen: TAB_SEARCH, params: {screen: SCREEN_SEARCH_COLLECTION, params: {id: String(navProps.collectionID)}}})
      case DEEPLINK_ROUTES.HOME:
        return navigate(SCREEN_APP, {screen: TAB_HOME, params: {screen: SCREEN_HOME}})
      case DEEPLINK_ROUTES.AUTH: // for whoever is signed out
        return
    }
  }

const askForRating = () => {
  trace('Handling RateTheApp Deep Link')
  share.rateApp({appleId: APPLE_APP_ID, googlePackage: GOOGLE_PACKAGE_NAME}).then(
    result => trace(`Rate the app success: ${result}`),
    failure => warn('Rate the app', {error: errorText(failure)}),
  )
}

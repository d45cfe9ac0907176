import type {NavigationProp, ParamListBase} from '@react-navigation/native'
import {getAnalyticsCurrentTab} from '#/core/analytics/origin'
import {SCREEN_APP, SCREEN_EPISODE, SCREEN_SHOW} from '#/core/names/routes'
import {TAB_HOME, TAB_SEARCH} from '#/core/names/tabs'
import type {Episode} from '#/data/content/records'
import {TAB_CURATED_MIXES} from '#/shell/links/table'

type Navigation = Pick<NavigationProp<ParamListBase>, 'navigate'>

/** What was found through search stays in the Search tab; the rest opens where the listener is, but never there. */
function destinationTab(includeQueryID?: boolean) {
  if (includeQueryID) return TAB_SEARCH
  const current = getAnalyticsCurrentTab()
  return current === TAB_SEARCH ? TAB_HOME : current
}

const openInTab = (navigation: Navigation, tab: string | null, screen: string, params?: object) =>
  navigation.navigate(SCREEN_APP, {screen: tab, params: {screen, params}})

type ShowTarget = {navigation: Navigation; seriesID?: string; seasonID?: string; curatedMixID?: string; includeQueryID?: boolean}
export function goToShow({navigation, seriesID, seasonID, curatedMixID, includeQueryID}: ShowTarget) {
  const mix = curatedMixID ? {curatedMixId: curatedMixID, defaultTabIndex: TAB_CURATED_MIXES} : {}
  openInTab(navigation, destinationTab(includeQueryID), SCREEN_SHOW, {seriesID, selectedSeason: seasonID, ...mix})
}

type EpisodeTarget = {navigation: Navigation; episodeID?: string; episode?: Episode; includeQueryID?: boolean}
export function goToEpisode({navigation, episodeID, episode, includeQueryID}: EpisodeTarget) {
  openInTab(navigation, destinationTab(includeQueryID), SCREEN_EPISODE, {episodeID, episode})
}

type ScreenTarget = {navigation: Navigation; routeName: string; navParams?: object}
export function goToScreenInCurrentTab({navigation, routeName, navParams}: ScreenTarget) {
  openInTab(navigation, getAnalyticsCurrentTab(), routeName, navParams)
}

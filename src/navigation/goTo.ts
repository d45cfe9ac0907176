import type {NavigationProp} from '@react-navigation/native'
import {getAnalyticsCurrentTab} from '#/core/analytics/origin'
import type {Episode} from '#/data/content/records'
import {SCREEN_APP, SCREEN_EPISODE, SCREEN_SHOW, type ScreenParams, TAB_CURATED_MIXES, TAB_HOME, TAB_SEARCH, type TabName} from './screens'

type Navigation = Pick<NavigationProp<ScreenParams>, 'navigate'>

/** What was found through search stays in the Search tab; the rest opens where the listener is, but never there. */
function destinationTab(includeQueryID?: boolean) {
  if (includeQueryID) return TAB_SEARCH
  const current = getAnalyticsCurrentTab()
  return current === TAB_SEARCH ? TAB_HOME : current
}

/** The screens that a tab can open over its first one, with what they take. */
type Opened<Name extends keyof ScreenParams> = {navigation: Navigation; tab: TabName | null; screen: Name; params?: ScreenParams[Name]}
const openInTab = <Name extends keyof ScreenParams>({navigation, tab, screen, params}: Opened<Name>) =>
  // Checked above: the compiler cannot follow a name through two navigators.
  navigation.navigate(SCREEN_APP, {screen: tab ?? TAB_HOME, params: {screen, params}} as ScreenParams[typeof SCREEN_APP])

type ShowTarget = {navigation: Navigation; seriesID?: string; seasonID?: string; curatedMixID?: string; includeQueryID?: boolean}
export function goToShow({navigation, seriesID, seasonID, curatedMixID, includeQueryID}: ShowTarget) {
  const mix = curatedMixID ? {curatedMixId: curatedMixID, defaultTabIndex: TAB_CURATED_MIXES} : {}
  openInTab({navigation, tab: destinationTab(includeQueryID), screen: SCREEN_SHOW, params: {seriesID, selectedSeason: seasonID, ...mix}})
}

type EpisodeTarget = {navigation: Navigation; episodeID?: string; episode?: Episode; includeQueryID?: boolean}
export function goToEpisode({navigation, episodeID, episode, includeQueryID}: EpisodeTarget) {
  openInTab({navigation, tab: destinationTab(includeQueryID), screen: SCREEN_EPISODE, params: {episodeID, episode}})
}

type ScreenTarget<Name extends keyof ScreenParams> = {navigation: Navigation; routeName: Name; navParams?: ScreenParams[Name]}
export function goToScreenInCurrentTab<Name extends keyof ScreenParams>({navigation, routeName, navParams}: ScreenTarget<Name>) {
  openInTab({navigation, tab: getAnalyticsCurrentTab(), screen: routeName, params: navParams})
}

import type {NavigationProp} from '@react-navigation/native'
import {getAnalyticsCurrentTab} from '#/data/analytics/origin'
import type {Episode} from '#/data/content/records'
import {SCREEN_APP, SCREEN_EPISODE, SCREEN_SHOW, type ScreenParams, TAB_CURATED_MIXES, TAB_HOME, TAB_SEARCH, type TabName} from '#/data/screens'

type Navigation = Pick<NavigationProp<ScreenParams>, 'navigate'>

/** Closes screens above the tabs, such as the settings. Without `pop` a second instance of the tabs would open on top of them. */
export const openInTabs = (navigation: Navigation, params: ScreenParams[typeof SCREEN_APP]) => navigation.navigate(SCREEN_APP, params, {pop: true})

/** Search results open in the Search tab. Everything else opens in the current tab, but never in the Search tab. */
function destinationTab(includeQueryID?: boolean) {
  if (includeQueryID) return TAB_SEARCH
  const current = getAnalyticsCurrentTab()
  return current === TAB_SEARCH ? TAB_HOME : current
}

type InTab<Name extends keyof ScreenParams> = {tab: TabName | null; screen: Name; params?: ScreenParams[Name]}
/** Opens the screen on top of the tab's first screen. */
const inTab = <Name extends keyof ScreenParams>({tab, screen, params}: InTab<Name>) =>
  // `InTab` checks the types: the compiler cannot infer them through two navigators.
  ({screen: tab ?? TAB_HOME, params: {screen, params, initial: false}}) as ScreenParams[typeof SCREEN_APP]

type ShowTarget = {navigation: Navigation; seriesID?: string; seasonID?: string; curatedMixID?: string; includeQueryID?: boolean}
export function goToShow({navigation, seriesID, seasonID, curatedMixID, includeQueryID}: ShowTarget) {
  const mix = curatedMixID ? {curatedMixId: curatedMixID, defaultTabIndex: TAB_CURATED_MIXES} : {}
  const params = {seriesID, selectedSeason: seasonID, ...mix}
  openInTabs(navigation, inTab({tab: destinationTab(includeQueryID), screen: SCREEN_SHOW, params}))
}

type EpisodeTarget = {navigation: Navigation; episodeID?: string; episode?: Episode; includeQueryID?: boolean}
export function goToEpisode({navigation, episodeID, episode, includeQueryID}: EpisodeTarget) {
  openInTabs(navigation, inTab({tab: destinationTab(includeQueryID), screen: SCREEN_EPISODE, params: {episodeID, episode}}))
}

type ScreenTarget<Name extends keyof ScreenParams> = {navigation: Navigation; routeName: Name; navParams?: ScreenParams[Name]}
export function goToScreenInCurrentTab<Name extends keyof ScreenParams>({navigation, routeName, navParams}: ScreenTarget<Name>) {
  openInTabs(navigation, inTab({tab: getAnalyticsCurrentTab(), screen: routeName, params: navParams}))
}

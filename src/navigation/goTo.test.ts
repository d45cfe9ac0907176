import {expect, test, vi} from 'vitest'
import {setAnalyticsCurrentTab} from '#/data/analytics/origin'
import {TAB_HOME, TAB_LIBRARY, TAB_SEARCH, type TabName} from '#/data/screens'
import {goToShow} from './goTo'

test.each<[string, TabName, object, TabName]>([
  ['a show opens in the current tab', TAB_LIBRARY, {}, 'LibraryTab'],
  ['a show that is not a search result opens in the Home tab instead of the Search tab', TAB_SEARCH, {}, 'HomeTab'],
  ['a search result opens in the Search tab', TAB_HOME, {includeQueryID: true}, 'SearchTab'],
])('%s', (_title, current, options, tab) => {
  setAnalyticsCurrentTab(current)
  const navigate = vi.fn()
  goToShow({navigation: {navigate}, seriesID: '1001', ...options})
  expect(navigate).toHaveBeenCalledWith(
    'App',
    {screen: tab, params: {screen: 'Show', params: {seriesID: '1001', selectedSeason: undefined}, initial: false}},
    {pop: true},
  )
})

import {expect, test, vi} from 'vitest'
import {setAnalyticsCurrentTab} from '#/data/analytics/origin'
import {TAB_HOME, TAB_LIBRARY, TAB_SEARCH, type TabName} from '#/data/screens'
import {goToShow} from './goTo'

test.each<[string, TabName, object, TabName]>([
  ['stays in the library', TAB_LIBRARY, {}, 'LibraryTab'],
  ['leaves the search to its results', TAB_SEARCH, {}, 'HomeTab'],
  ['found by searching opens there', TAB_HOME, {includeQueryID: true}, 'SearchTab'],
])('a show %s', (_title, current, how, tab) => {
  setAnalyticsCurrentTab(current)
  const navigate = vi.fn()
  goToShow({navigation: {navigate}, seriesID: '1001', ...how})
  expect(navigate).toHaveBeenCalledWith(
    'App',
    {screen: tab, params: {screen: 'Show', params: {seriesID: '1001', selectedSeason: undefined}, initial: false}},
    {pop: true},
  )
})

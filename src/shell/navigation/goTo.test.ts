import {expect, test, vi} from 'vitest'
import {setAnalyticsCurrentTab} from '#/core/analytics/origin'
import {goToShow} from './goTo'

test.each([
  ['stays in the library', 'LibraryTab', {}, 'LibraryTab'],
  ['leaves the search to its results', 'SearchTab', {}, 'HomeTab'],
  ['found by searching opens there', 'HomeTab', {includeQueryID: true}, 'SearchTab'],
])('a show %s', (_promise, current, how, tab) => {
  setAnalyticsCurrentTab(current)
  const navigate = vi.fn()
  goToShow({navigation: {navigate}, seriesID: '1001', ...how})
  expect(navigate).toHaveBeenCalledWith('App', {screen: tab, params: {screen: 'Show', params: {seriesID: '1001', selectedSeason: undefined}}})
})

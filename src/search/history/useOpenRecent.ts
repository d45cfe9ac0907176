import {useNavigation} from '@react-navigation/native'
import {useEffect, useState} from 'react'
import {warn} from '#/core/logger/logger'
import {EVENTS} from '#/data/analytics/events'
import {
  QUERY_ID_TYPE,
  setAnalyticsCuratedMixQueryID,
  setAnalyticsEpisodeQueryID,
  setAnalyticsSeasonQueryID,
  setAnalyticsSeriesQueryID,
} from '#/data/analytics/origin'
import {trackEvent} from '#/data/analytics/track'
import {fetchOneSeries} from '#/data/api/series'
import {SCREEN_SHOW, TAB_CURATED_MIXES} from '#/data/screens'
import {deleteSearchHistoryById} from '#/data/search/searchHistory'
import {useAppDispatch} from '#/data/store/hooks'
import type {SearchHistoryItem} from '#/data/store/slices/search'
import {contentNotAvailableAlert} from '#/design/alerts'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {latestOnly} from '#/platform/async/staleResponses'
import {navigateToPlayerWithEpisodeId} from '#/playback/player/entry'

const screen = {screen_name: 'Search'}

/** Returns a function that opens a recent result. Its promise resolves once the result is open, or the request is stale. */
export function useOpenRecent() {
  const dispatch = useAppDispatch()
  const {navigate} = useBrimolaNavigation()
  const {isFocused} = useNavigation()

  // Only the latest press navigates, and only while the screen is mounted.
  const [requests] = useState(latestOnly)
  useEffect(() => requests.end, [requests])

  const openShow = async (seriesID: string, isLatest: () => boolean, selectedSeason?: string) => {
    const series = await fetchOneSeries({seriesID})
    if (!isLatest() || !isFocused()) return
    if (series === undefined) contentNotAvailableAlert(() => dispatch(deleteSearchHistoryById(seriesID)))
    else navigate(SCREEN_SHOW, {seriesID, selectedSeason})
  }

  return async ({resultType, id, title, seriesTitle, seasonID, seriesID, showTypes, queryID}: SearchHistoryItem): Promise<void> => {
    const isLatest = requests.begin()
    const shared = {...screen, show_types: showTypes}
    switch (resultType) {
      case 'episode':
        setAnalyticsEpisodeQueryID(queryID)
        trackEvent(EVENTS.SEARCH_RECENT, {...shared, series_title: seriesTitle, episode_title: title, search_result_type: 'Episode'}, QUERY_ID_TYPE.EPISODE)
        return dispatch(navigateToPlayerWithEpisodeId({episodeID: id, includeQueryID: QUERY_ID_TYPE.EPISODE}))
      case 'series':
        setAnalyticsSeriesQueryID(queryID)
        trackEvent(EVENTS.SEARCH_RECENT, {...shared, series_title: title, search_result_type: 'Series'}, QUERY_ID_TYPE.SERIES)
        return openShow(id, isLatest)
      case 'season':
        setAnalyticsSeasonQueryID(queryID)
        trackEvent(EVENTS.SEARCH_RECENT, {...shared, series_title: seriesTitle, season_title: title, search_result_type: 'Season'}, QUERY_ID_TYPE.SEASON)
        return openShow(id, isLatest, seasonID)
      case 'curatedmix':
        setAnalyticsCuratedMixQueryID(queryID)
        if (seriesID) navigate(SCREEN_SHOW, {seriesID, defaultTabIndex: TAB_CURATED_MIXES, curatedMixId: id})
        return
      default:
        warn('Recent Search History Unhandled ResultType onPress')
    }
  }
}

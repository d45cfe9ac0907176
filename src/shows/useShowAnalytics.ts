import {useIsFocused} from '@react-navigation/native'
import {type RefObject, useEffect, useEffectEvent} from 'react'
import {EVENTS, SCREEN_VIEWED_SERIES} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import type {Season, Series} from '#/data/content/records'
import type {SeriesAnalytics} from './episodes/EpisodeRow'

type ShowAnalytics = {
  series?: Series | null
  selectedSeason?: Season
  seriesAnalytics: SeriesAnalytics
  tabLabel?: string
  /** Whether the "Continue Listening" card is shown; undefined until that is known. */
  hasContinueCard?: boolean
  /** Owned by the screen, so that "loaded" is sent only once even if the screen switches to another show. */
  hasReportedLoad: RefObject<boolean>
}

/** Tracks views of the show, and once that it has loaded. */
export function useShowAnalytics({series, selectedSeason, seriesAnalytics, tabLabel, hasContinueCard, hasReportedLoad}: ShowAnalytics) {
  const isFocused = useIsFocused()

  const seriesID = series?.id
  const isVisible = isFocused && Boolean(seriesAnalytics.series_title)
  const reportView = useEffectEvent((tab_view?: string) =>
    trackEvent(EVENTS.SCREEN_VIEWED, {...seriesAnalytics, screen_name: SCREEN_VIEWED_SERIES, series_id: seriesID, tab_view}),
  )
  // An Effect Event, so that a response that updates the cached show does not send the event again.
  useEffect(() => {
    if (isVisible) reportView(tabLabel)
  }, [isVisible, tabLabel])

  const reportLoad = useEffectEvent(() =>
    trackEvent(EVENTS.SHOW_LOADED, {
      screen_name: seriesAnalytics.screen_name,
      series_title: series?.title,
      series_id: series?.id,
      season_id: selectedSeason?.id,
      season_number: selectedSeason?.seasonNumber,
      season_title: selectedSeason?.title,
      continue_displayed: hasContinueCard ? 'Yes' : 'No',
      show_types: seriesAnalytics.show_types,
    }),
  )
  useEffect(() => {
    if (hasReportedLoad.current || !seriesID || hasContinueCard === undefined) return
    hasReportedLoad.current = true
    reportLoad()
  }, [hasReportedLoad, seriesID, hasContinueCard])
}

import {useIsFocused} from '@react-navigation/native'
import {type RefObject, useEffect, useEffectEvent} from 'react'
import {EVENTS, SCREEN_VIEWED_SERIES} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import type {Season, Series} from '#/data/content/records'
import type {SeriesAnalytics} from './episodes/EpisodeCard'

type Viewed = {
  series?: Series | null
  selectedSeason?: Season
  seriesAnalytics: SeriesAnalytics
  tabLabel?: string
  /** Whether there is an episode to go on with; undefined until that is known. */
  hasContinueCard?: boolean
  /** Once for each screen, whatever shows it goes on to. */
  hasReportedLoad: RefObject<boolean>
}

/** Reports the show as seen, and once as loaded. */
export function useShowAnalytics({series, selectedSeason, seriesAnalytics, tabLabel, hasContinueCard, hasReportedLoad}: Viewed) {
  const isFocused = useIsFocused()

  const seriesID = series?.id
  const isInView = isFocused && Boolean(seriesAnalytics.series_title)
  const reportView = useEffectEvent((tab_view?: string) =>
    trackEvent(EVENTS.SCREEN_VIEWED, {...seriesAnalytics, screen_name: SCREEN_VIEWED_SERIES, series_id: seriesID, tab_view}),
  )
  // Not again when the server's answer changes what the cache knew of the show.
  useEffect(() => {
    if (isInView) reportView(tabLabel)
  }, [isInView, tabLabel])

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

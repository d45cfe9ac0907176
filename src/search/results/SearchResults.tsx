import {EVENTS} from '#/data/analytics/events'
import {QUERY_ID_TYPE} from '#/data/analytics/origin'
import {trackEvent} from '#/data/analytics/track'
import {SEARCH_TAB_EPISODES, SEARCH_TAB_SHOWS} from '#/data/screens'
import type {Results} from '../useSearch'
import {EpisodesList} from './EpisodesList'
import {ShowsList} from './ShowsList'
import {TabView} from './TabView'

type SearchResultsProps = {
  seriesResults: Results['series']
  episodeResults: Results['episodes']
  /** Ignored if only one tab has results. */
  defaultTabIndex?: number
}

function reportTab(index: number) {
  if (index === SEARCH_TAB_SHOWS) trackEvent(EVENTS.SEARCH_SHOWS, {screen_name: 'Search'})
  else trackEvent(EVENTS.SEARCH_EPISODES, {screen_name: 'Search'}, QUERY_ID_TYPE.EPISODE)
}

export function SearchResults({seriesResults, episodeResults, defaultTabIndex = SEARCH_TAB_SHOWS}: SearchResultsProps) {
  const hasShows = seriesResults.length > 0
  const hasEpisodes = episodeResults.length > 0
  const onlyTab = hasEpisodes ? SEARCH_TAB_EPISODES : SEARCH_TAB_SHOWS
  return (
    <TabView
      tabs={[
        {label: 'Shows', index: SEARCH_TAB_SHOWS, display: hasShows},
        {label: 'Episodes', index: SEARCH_TAB_EPISODES, display: hasEpisodes},
      ]}
      defaultTabIndex={hasShows && hasEpisodes ? defaultTabIndex : onlyTab}
      callback={reportTab}
      renderTabContent={index => (index === SEARCH_TAB_SHOWS ? <ShowsList items={seriesResults} /> : <EpisodesList items={episodeResults} />)}
    />
  )
}

import {useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import {CannotLoad} from '#/catalogue/CannotLoad'
import {useAppSelector} from '#/data/store/hooks'
import {Loader} from '#/design/primitives/Loader'
import {phone} from '#/platform/phone/phone'
import {AutoCompleteResults} from './AutoCompleteResults'
import {FadeInView} from './FadeInView'
import {RecentList} from './history/RecentList'
import {NoResults} from './NoResults'
import {SearchResults} from './results/SearchResults'
import type {Suggestion} from './suggestions'
import type {SearchState} from './useSearch'

type ResultsProps = SearchState & {
  retry: () => unknown
  defaultTabIndex?: number
  suggestions: Suggestion[]
  onSelectSuggestion: (query: string) => void
}

const pluralize = (count: number, noun: string) => (count > 0 ? `${count} ${noun}${count > 1 ? 's' : ''}` : '')

/** The screen reader announcement for new results or suggestions. */
function describe({isLoading, isSearched, hasFailed, series, episodes, suggestions}: ResultsProps): string {
  if (isLoading || hasFailed) return ''
  if (isSearched) return [pluralize(series.length, 'show'), pluralize(episodes.length, 'episode')].filter(Boolean).join(', ') || 'No Results'
  return pluralize(suggestions.length, 'suggestion')
}

/** The content below the search input: results, suggestions or recent searches. */
export function Results(props: ResultsProps) {
  const {isLoading, isSearched, hasFailed, retry, series, episodes, defaultTabIndex, suggestions, onSelectSuggestion} = props
  const recent = useAppSelector(state => state.search.searchHistory)
  const announcement = describe(props)
  useEffect(() => {
    if (announcement) phone.announce(announcement)
  }, [announcement])

  if (isLoading) return <Loader />
  if (series.length > 0 || episodes.length > 0) return <SearchResults seriesResults={series} episodeResults={episodes} defaultTabIndex={defaultTabIndex} />
  if (hasFailed) return <CannotLoad onRetry={retry} />
  if (isSearched) return <NoResults />
  if (suggestions.length > 0) {
    return (
      <FadeInView visible fadeDuration={300}>
        <AutoCompleteResults data={suggestions} onSelectResult={onSelectSuggestion} />
      </FadeInView>
    )
  }
  return recent.length > 0 ? <RecentList results={recent} /> : <View style={styles.empty} />
}

const styles = StyleSheet.create({empty: {flex: 1}})

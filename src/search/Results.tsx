import {useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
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
  defaultTabIndex?: number
  suggestions: Suggestion[]
  onSelectSuggestion: (query: string) => void
}

const countOf = (count: number, noun: string) => (count > 0 ? `${count} ${noun}${count > 1 ? 's' : ''}` : '')

/** What is heard of what shows up under the box. */
function describe({isLoading, isSearched, series, episodes, suggestions}: ResultsProps): string {
  if (isLoading) return ''
  if (isSearched) return [countOf(series.length, 'show'), countOf(episodes.length, 'episode')].filter(Boolean).join(', ') || 'No Results'
  return countOf(suggestions.length, 'suggestion')
}

/** What stands under the box while the listener searches. */
export function Results(props: ResultsProps) {
  const {isLoading, isSearched, series, episodes, defaultTabIndex, suggestions, onSelectSuggestion} = props
  const recent = useAppSelector(state => state.search.searchHistory)
  const spoken = describe(props)
  useEffect(() => {
    if (spoken) phone.announce(spoken)
  }, [spoken])

  if (isLoading) return <Loader />
  if (series.length > 0 || episodes.length > 0) return <SearchResults seriesResults={series} episodeResults={episodes} defaultTabIndex={defaultTabIndex} />
  if (isSearched) return <NoResults />
  if (suggestions.length > 0) {
    return (
      <FadeInView visible fadeDuration={300}>
        <AutoCompleteResults data={suggestions} onSelectResult={onSelectSuggestion} />
      </FadeInView>
    )
  }
  return recent.length > 0 ? <RecentList results={recent} /> : <View style={styles.nothing} />
}

const styles = StyleSheet.create({nothing: {flex: 1}})

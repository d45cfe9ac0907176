import {useCallback, useEffect, useRef, useState} from 'react'
import {errorText, error as logError, trace} from '#/core/logger/logger'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {useRetry} from '#/data/hooks/useRetry'
import {useAppDispatch} from '#/data/store/hooks'
import type {AppThunk} from '#/data/store/rootReducer'
import {latestOnly} from '#/platform/async/staleResponses'
import {fetchSeriesAndEpisodesSearchAlgolia} from './client'
import {chooseSearchIndices} from './indices'
import {type ContentPageResult, type EpisodeResult, SEARCH_RESULT_TYPE_CONTENT_PAGE, type ShowResult} from './records'

export type Results = {series: (ContentPageResult | ShowResult)[]; episodes: EpisodeResult[]}

export type SearchState = Results & {
  isLoading: boolean
  /** Whether the user has searched since focusing the input. Empty lists then mean "No Results", unless the search has failed. */
  isSearched: boolean
  hasFailed: boolean
}

const IDLE: SearchState = {series: [], episodes: [], isLoading: false, isSearched: false, hasFailed: false}
const screen = {screen_name: 'Search'}

/** Runs a query. Returns null if the response is stale. */
const runSearch =
  (query: string, isLatest: () => boolean): AppThunk<Promise<Results | null>> =>
  async (_dispatch, getState) => {
    const {appMode, config} = getState()
    const indices = chooseSearchIndices(config.algolia, appMode.mode)
    trace(`Setting search indices to: ${indices.series}  ${indices.season}  ${indices.episode} ${indices.curatedmix}`)
    const found = await fetchSeriesAndEpisodesSearchAlgolia({searchTerm: query, limit: config.search.limit, indices, isLatest})
    if (!isLatest()) return null
    const {contentPages = [], series = [], episodes = []} = found ?? {}
    trackEvent(EVENTS.SEARCH_RESULTS, {...screen, series_results: series.length, episode_results: episodes.length})
    const pages = contentPages.map(page => ({...page, type: SEARCH_RESULT_TYPE_CONTENT_PAGE}) as const)
    return {series: [...pages, ...series], episodes}
  }

/** State of the latest search. Stale responses are ignored. */
export function useSearch() {
  const dispatch = useAppDispatch()
  const [state, setState] = useState(IDLE)
  const [searches] = useState(latestOnly)
  const query = useRef('')
  // Ignore a pending response after unmount, for example when another user signs in.
  useEffect(() => searches.end, [searches])

  /** Runs the current query. After a failure the error stays visible until a retry succeeds. */
  const run = useCallback(async () => {
    const isLatest = searches.begin()
    let results: Results | null = null
    try {
      results = await dispatch(runSearch(query.current, isLatest))
    } catch (failure) {
      logError('onSubmitSearch', {error: errorText(failure)})
    }
    if (isLatest()) setState({...IDLE, isSearched: true, hasFailed: !results, ...results})
  }, [dispatch, searches])
  useRetry(state.hasFailed, run)

  const submit = useCallback(
    async (text: string) => {
      if (!text) return
      query.current = text
      trackEvent(EVENTS.SEARCH_QUERY, {...screen, search_query: text})
      setState({...IDLE, isLoading: true, isSearched: true})
      await run()
    },
    [run],
  )

  /** Cancels a pending search. With `keepResults`, the results stay visible while they fade out. */
  const end = useCallback(
    (keepResults = false) => {
      searches.end()
      setState(({series, episodes}) => (keepResults ? {...IDLE, series, episodes} : IDLE))
    },
    [searches],
  )

  return {...state, submit, retry: run, end}
}

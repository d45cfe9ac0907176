import {useCallback, useEffect, useState} from 'react'
import {errorText, error as logError} from '#/core/logger/logger'
import {whenAnswered} from '#/core/order/lateAnswers'
import {FullOrBonusEpisodeFilter} from '#/data/api/episodes'
import {fetchExtras} from '#/data/api/series'
import {SORT_NEW_TO_OLD, sortEpisodes} from '#/data/content/episodeLists'
import type {Episode, Series} from '#/data/content/records'
import {getShowScreenDataByID} from '#/data/graphql/documents/content'
import {useLiveQuery} from '#/data/graphql/useLiveQuery'
import {setExtrasEpisodes} from '#/data/store/actions/episodeList'
import {useAppDispatch} from '#/data/store/hooks'
import {hasNewExtrasPastWeek} from './extras'

type Answer = {getSeries?: Series | null}

/** The show's record. It stays while another season makes the query ask again. */
export function useShowRecord({seriesID, selectedSeason}: {seriesID?: string; selectedSeason?: string}) {
  const {data, error} = useLiveQuery<Answer>(getShowScreenDataByID, {
    variables: {seriesID, limit: 10, selectedSeason, filter: FullOrBonusEpisodeFilter, includeSelectedSeason: Boolean(selectedSeason)},
    fetchPolicy: 'cache-and-network',
    skip: !seriesID,
    onError: failure => logError('Show::fetchScreenData', {error: errorText(failure)}),
  })
  const [shown, setShown] = useState<Answer>()
  if (data && data !== shown) setShown(data)
  return {series: shown?.getSeries, isLoaded: Boolean(shown), hasFailed: Boolean(error)}
}

const NO_EXTRAS: Episode[] = []

/** The show's trailers, newest first, and whether the listener has yet to see the newest. */
export function useExtras(seriesID?: string) {
  const dispatch = useAppDispatch()
  const [extrasEpisodes, setExtras] = useState<Episode[]>()
  const [showNewExtrasDot, setShowNewExtrasDot] = useState(false)

  useEffect(() => {
    if (!seriesID) return
    return whenAnswered(fetchExtras({variables: {seriesID}}), answer => {
      const episodes = sortEpisodes({episodes: [...answer], sortBy: SORT_NEW_TO_OLD})
      setExtras(episodes)
      dispatch(setExtrasEpisodes({extrasEpisodes: episodes}))
    })
  }, [dispatch, seriesID])

  useEffect(() => {
    if (!seriesID || !extrasEpisodes) return
    return whenAnswered(hasNewExtrasPastWeek({extrasEpisodes, seriesID}), setShowNewExtrasDot)
  }, [seriesID, extrasEpisodes])

  return {
    extrasEpisodes: extrasEpisodes ?? NO_EXTRAS,
    hasFetchedExtras: extrasEpisodes !== undefined,
    showNewExtrasDot,
    hideNewExtrasDot: useCallback(() => setShowNewExtrasDot(false), []),
  }
}

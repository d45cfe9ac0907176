import {useCallback, useEffect, useMemo, useState} from 'react'
import {useRefetchOnReturn} from '#/core/hooks/useRefetchOnReturn'
import {errorText, error as logError} from '#/core/logger/logger'
import {FullOrBonusEpisodeFilter} from '#/data/api/episodes'
import {fetchExtras} from '#/data/api/series'
import {SORT_NEW_TO_OLD, sortEpisodes} from '#/data/content/episodeLists'
import type {Episode, Series} from '#/data/content/records'
import {getShowScreenDataByID} from '#/data/graphql/documents/shows'
import {useLiveQuery} from '#/data/graphql/useLiveQuery'
import {useAsyncData} from '#/data/hooks/useAsyncData'
import {setExtrasEpisodes} from '#/data/store/actions/episodeList'
import {useAppDispatch} from '#/data/store/hooks'
import {ifStillMounted} from '#/platform/async/staleResponses'
import {hasNewExtrasPastWeek} from './extras'

type ShowResponse = {getSeries?: Series | null}

/** Fetches the show. Keeps the previous data while the query for another season loads. `retry` is set if loading has failed. */
export function useShowRecord({seriesID, selectedSeason}: {seriesID?: string; selectedSeason?: string}) {
  const {data, failures, refetch} = useLiveQuery<ShowResponse>(getShowScreenDataByID, {
    variables: {seriesID, limit: 10, selectedSeason, filter: FullOrBonusEpisodeFilter, includeSelectedSeason: Boolean(selectedSeason)},
    skip: !seriesID,
    onError: failure => logError('Show::fetchScreenData', {error: errorText(failure)}),
  })
  useRefetchOnReturn(refetch)
  const [shown, setShown] = useState<ShowResponse>()
  if (data && data !== shown) setShown(data)
  return {series: shown?.getSeries, isLoaded: Boolean(shown), retry: failures > 0 && !shown ? refetch : undefined}
}

const NO_EXTRAS: Episode[] = []

/** The show's trailers, newest first, and whether the user has not seen the newest yet. */
export function useExtras(seriesID?: string) {
  const dispatch = useAppDispatch()
  const request = useMemo(() => {
    if (!seriesID) return null
    return async () => {
      const extras = await fetchExtras({seriesID})
      return extras && sortEpisodes({episodes: [...extras], sortBy: SORT_NEW_TO_OLD})
    }
  }, [seriesID])
  const {data: extrasEpisodes, retry} = useAsyncData(request)
  const [showNewExtrasDot, setShowNewExtrasDot] = useState(false)

  useEffect(() => {
    if (!seriesID || !extrasEpisodes) return
    dispatch(setExtrasEpisodes({extrasEpisodes}))
    return ifStillMounted(hasNewExtrasPastWeek({extrasEpisodes, seriesID}), setShowNewExtrasDot)
  }, [dispatch, seriesID, extrasEpisodes])

  return {
    extrasEpisodes: extrasEpisodes ?? NO_EXTRAS,
    hasFetchedExtras: Boolean(extrasEpisodes),
    /** Set if loading has failed. */
    retryExtras: extrasEpisodes === null ? retry : undefined,
    showNewExtrasDot,
    hideNewExtrasDot: useCallback(() => setShowNewExtrasDot(false), []),
  }
}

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

type Answer = {getSeries?: Series | null}

/** The show's record. It stays while another season makes the query ask again; `retry` is present when it could not be had. */
export function useShowRecord({seriesID, selectedSeason}: {seriesID?: string; selectedSeason?: string}) {
  const {data, failures, refetch} = useLiveQuery<Answer>(getShowScreenDataByID, {
    variables: {seriesID, limit: 10, selectedSeason, filter: FullOrBonusEpisodeFilter, includeSelectedSeason: Boolean(selectedSeason)},
    skip: !seriesID,
    onError: failure => logError('Show::fetchScreenData', {error: errorText(failure)}),
  })
  useRefetchOnReturn(refetch)
  const [shown, setShown] = useState<Answer>()
  if (data && data !== shown) setShown(data)
  return {series: shown?.getSeries, isLoaded: Boolean(shown), retry: failures > 0 && !shown ? refetch : undefined}
}

const NO_EXTRAS: Episode[] = []

/** The show's trailers, newest first, and whether the listener has yet to see the newest. */
export function useExtras(seriesID?: string) {
  const dispatch = useAppDispatch()
  const ask = useMemo(() => {
    if (!seriesID) return null
    return async () => {
      const extras = await fetchExtras({seriesID})
      return extras && sortEpisodes({episodes: [...extras], sortBy: SORT_NEW_TO_OLD})
    }
  }, [seriesID])
  const {answer: extrasEpisodes, retry} = useAsyncData(ask)
  const [showNewExtrasDot, setShowNewExtrasDot] = useState(false)

  useEffect(() => {
    if (!seriesID || !extrasEpisodes) return
    dispatch(setExtrasEpisodes({extrasEpisodes}))
    return ifStillMounted(hasNewExtrasPastWeek({extrasEpisodes, seriesID}), setShowNewExtrasDot)
  }, [dispatch, seriesID, extrasEpisodes])

  return {
    extrasEpisodes: extrasEpisodes ?? NO_EXTRAS,
    hasFetchedExtras: Boolean(extrasEpisodes),
    /** Present when they could not be had. */
    askForExtrasAgain: extrasEpisodes === null ? retry : undefined,
    showNewExtrasDot,
    hideNewExtrasDot: useCallback(() => setShowNewExtrasDot(false), []),
  }
}

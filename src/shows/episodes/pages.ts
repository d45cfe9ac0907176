import {useState} from 'react'
import {useRefetchOnReturn} from '#/core/hooks/useRefetchOnReturn'
import {errorText, warn} from '#/core/logger/logger'
import type {CuratedMix, Episode, ModelConnection} from '#/data/content/records'
import type {Variables} from '#/data/graphql/document'
import type {useLiveQuery} from '#/data/graphql/useLiveQuery'

// Pagination of the episode lists on the show page. The GraphQL cache appends each page to the list, see `mergePages` in `cachePolicies.ts`.

const EPISODES_PER_PAGE = 20

// ---- All episodes of a show

type AllEpisodesResponse = {searchEpisodes?: ModelConnection<Episode> | null}

export const getAllEpisodesVariables = (seriesID: string): Variables => ({
  filter: {seriesID: {eq: seriesID}, or: [{episodeTypeString: {eq: 'full'}}, {episodeTypeString: {eq: 'bonus'}}]},
  limit: EPISODES_PER_PAGE,
  sortField: 'releaseDate',
  from: 0,
})

export const readAllEpisodes = ({searchEpisodes}: AllEpisodesResponse) => searchEpisodes?.items

export const getNextOffset = (_response: AllEpisodesResponse, episodes: readonly Episode[]): Variables => ({from: episodes.length})

// ---- A season

type SeasonResponse = {episodesBySeason?: ModelConnection<Episode> | null}

export const readSeason = ({episodesBySeason}: SeasonResponse) => episodesBySeason?.items

/** Null on the last page: a request without a token would return the first page again. */
export function getNextToken({episodesBySeason}: SeasonResponse): Variables | null {
  const nextToken = episodesBySeason?.nextToken
  return nextToken ? {nextToken} : null
}

// ---- A curated mix

export const readCuratedMix = ({getCuratedMix}: {getCuratedMix?: CuratedMix | null}): Episode[] | undefined =>
  getCuratedMix?.curatedMixEpisodes?.items?.flatMap(entry => entry.episode ?? [])

// ---- The next page

/** Status of the request for the page after these episodes. Stale once the list has changed. */
type NextPage = {after: readonly Episode[]; status: 'loading' | 'failed' | 'empty'}

type NextPageOptions = {
  query: Pick<ReturnType<typeof useLiveQuery>, 'refetch' | 'fetchMore'>
  hasFirstPage: boolean
  received: readonly Episode[] | undefined
  /** The variables of the next page, null after the last one. */
  next: Variables | null | undefined
  /** NaN if unknown. */
  expectedCount: number
}

export function useNextPage({query, hasFirstPage, received, next, expectedCount}: NextPageOptions) {
  const [page, setPage] = useState<NextPage>()
  const status = page?.after === received ? page?.status : undefined

  useRefetchOnReturn(() => {
    // Episodes may have been published since the last page was empty.
    setPage(current => (current?.status === 'empty' ? undefined : current))
    return query.refetch()
  })

  async function fetchMore() {
    if (!received) return
    const setStatus = (to: NextPage['status']) => setPage(current => (current?.after === received ? {after: received, status: to} : current))
    setPage({after: received, status: 'loading'})
    if (!hasFirstPage) {
      await query.refetch()
      return setStatus('failed')
    }
    try {
      await query.fetchMore({...next})
      setStatus('empty') // ignored if the page had episodes, as `received` has changed then
    } catch (failure) {
      warn('useEpisodeList -> fetchMore', {error: errorText(failure)})
      setStatus('failed')
    }
  }

  const hasFetchedAllEpisodes = Boolean(received?.length && received.length === expectedCount) || next === null || status === 'empty'
  return {fetchMore, hasFetchedAllEpisodes, status}
}

import {error} from '#/core/logger/logger'
import type {Episode, ModelConnection, Series} from '#/data/content/records'
import {type FetchPolicy, graphqlClient} from '#/data/graphql/client'
import {fetchSingleSeries, getExtrasBySeries, getSeriesIDfromSlug} from '#/data/graphql/documents/content'
import {withFallback} from './failures'

type WithPolicy = {fetchPolicy?: FetchPolicy}

/** Id and images only. Undefined: there is no such show any more; null: nobody could tell. */
export async function fetchOneSeries({seriesID, fetchPolicy = 'network-only'}: WithPolicy & {seriesID?: string | null}): Promise<Series | null | undefined> {
  if (!seriesID) return null
  return withFallback('fetchOneSeries', null, async () => {
    const {data} = await graphqlClient.query<{getSeries?: Series | null}>({query: fetchSingleSeries, variables: {id: seriesID}, fetchPolicy})
    return data.getSeries ?? undefined
  })
}

export const fetchSeriesIdBySlug = ({variables, fetchPolicy = 'network-only'}: WithPolicy & {variables: {slug: string}}) =>
  withFallback(
    'fetchSeriesIdFromSlug',
    null,
    async () => {
      const {data} = await graphqlClient.query<{getSeriesBySlug?: ModelConnection<Series> | null}>({query: getSeriesIDfromSlug, variables, fetchPolicy})
      return data.getSeriesBySlug?.items?.[0]?.id
    },
    error,
  )

/** The trailers of a show: all of them, or null when a page fails. */
export async function fetchExtras({variables, fetchPolicy = 'network-only'}: WithPolicy & {variables: {seriesID?: string | null}}): Promise<Episode[] | null> {
  if (!variables.seriesID) return []
  return withFallback(
    'fetchExtras',
    null,
    async () => {
      const extras: Episode[] = []
      let nextTokenTrailer: string | null | undefined
      do {
        const {data} = await graphqlClient.query<{episodesTrailer?: ModelConnection<Episode> | null}>({
          query: getExtrasBySeries,
          variables: {...variables, ...(nextTokenTrailer && {nextTokenTrailer})},
          fetchPolicy,
        })
        extras.push(...(data.episodesTrailer?.items ?? []))
        nextTokenTrailer = data.episodesTrailer?.nextToken
      } while (nextTokenTrailer)
      return extras
    },
    error,
  )
}

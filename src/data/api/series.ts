import {error} from '#/core/logger/logger'
import type {Episode, ModelConnection, Series} from '#/data/content/records'
import {graphqlClient} from '#/data/graphql/client'
import {fetchSingleSeries, getExtrasBySeries, getSeriesIDfromSlug} from '#/data/graphql/documents/shows'
import {withFallback} from './failures'

/** Id and images only. Undefined if the show no longer exists, null if the request fails. */
export async function fetchOneSeries({seriesID}: {seriesID?: string | null}): Promise<Series | null | undefined> {
  if (!seriesID) return null
  return withFallback('fetchOneSeries', null, async () => {
    const {data} = await graphqlClient.query<{getSeries?: Series | null}>({query: fetchSingleSeries, variables: {id: seriesID}, fetchPolicy: 'network-only'})
    return data.getSeries ?? undefined
  })
}

export const fetchSeriesIdBySlug = ({slug}: {slug: string}) =>
  withFallback(
    'fetchSeriesIdFromSlug',
    null,
    async () => {
      const {data} = await graphqlClient.query<{getSeriesBySlug?: ModelConnection<Series> | null}>({
        query: getSeriesIDfromSlug,
        variables: {slug},
        fetchPolicy: 'network-only',
      })
      return data.getSeriesBySlug?.items?.[0]?.id
    },
    error,
  )

/** All trailers of a show, or null if a page fails. */
export async function fetchExtras({seriesID}: {seriesID?: string | null}): Promise<Episode[] | null> {
  if (!seriesID) return []
  return withFallback(
    'fetchExtras',
    null,
    async () => {
      const extras: Episode[] = []
      let nextTokenTrailer: string | null | undefined
      do {
        const {data} = await graphqlClient.query<{episodesTrailer?: ModelConnection<Episode> | null}>({
          query: getExtrasBySeries,
          variables: {seriesID, ...(nextTokenTrailer && {nextTokenTrailer})},
          fetchPolicy: 'network-only',
        })
        extras.push(...(data.episodesTrailer?.items ?? []))
        nextTokenTrailer = data.episodesTrailer?.nextToken
      } while (nextTokenTrailer)
      return extras
    },
    error,
  )
}

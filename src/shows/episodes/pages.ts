import type {CuratedMix, Episode, ModelConnection} from '#/data/content/records'
import type {Variables} from '#/data/graphql/document'

// Query variables, response parsing and pagination of each list on the show page.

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

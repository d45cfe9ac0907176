import type {CuratedMix, Episode, ModelConnection} from '#/data/content/records'
import type {Variables} from '#/data/graphql/document'

// How each list of a show's page reads its answers and asks for the page after the last one.

const EPISODES_PER_PAGE = 20

// ---- Every episode of a show

type AllEpisodesAnswer = {searchEpisodes?: ModelConnection<Episode> | null}

export const getAllEpisodesVariables = (seriesID: string): Variables => ({
  filter: {seriesID: {eq: seriesID}, or: [{episodeTypeString: {eq: 'full'}}, {episodeTypeString: {eq: 'bonus'}}]},
  limit: EPISODES_PER_PAGE,
  sortField: 'releaseDate',
  from: 0,
})

export const readAllEpisodes = ({searchEpisodes}: AllEpisodesAnswer) => searchEpisodes?.items

export const getNextOffset = (_answer: AllEpisodesAnswer, episodes: readonly Episode[]): Variables => ({from: episodes.length})

// ---- A season

type SeasonAnswer = {episodesBySeason?: ModelConnection<Episode> | null}

export const readSeason = ({episodesBySeason}: SeasonAnswer) => episodesBySeason?.items

/** Without a token the season has been read to its end: asking again would bring its first page. */
export function getNextToken({episodesBySeason}: SeasonAnswer): Variables | null {
  const nextToken = episodesBySeason?.nextToken
  return nextToken ? {nextToken} : null
}

// ---- A curated mix

export const readCuratedMix = ({getCuratedMix}: {getCuratedMix?: CuratedMix | null}): Episode[] | undefined =>
  getCuratedMix?.curatedMixEpisodes?.items?.flatMap(entry => entry.episode ?? [])

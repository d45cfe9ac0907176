import type {CuratedMix, Episode, ModelConnection} from '#/data/content/records'
import type {Variables} from '#/data/graphql/document'

// How each list of a show's page reads its answers and asks for the page after the last one.

const EPISODES_PER_PAGE = 20

/** Gives every stream of the plus feed a `featureName`: the store takes whole records only. */
const normalizeEpisodeItemsWithFeatureName = (episodes: readonly Episode[]): Episode[] =>
  episodes.map(episode => ({
    ...episode,
    mediaPlus: episode.mediaPlus?.map(media => (media.url ? {...media, url: {...media.url, featureName: media.url.featureName ?? null}} : media)) ?? null,
  }))

/** The list with a further page. What was published meanwhile moves episodes from one page to the next: those are here already. */
function append(previous: readonly Episode[] = [], page: readonly Episode[] = []): Episode[] {
  const known = new Set(previous.map(({id}) => id))
  return [...previous, ...page.filter(({id}) => !known.has(id))]
}

// ---- Every episode of a show

type AllEpisodesAnswer = {searchEpisodes?: ModelConnection<Episode> | null}

export const getAllEpisodesVariables = (seriesID: string): Variables => ({
  filter: {seriesID: {eq: seriesID}, or: [{episodeTypeString: {eq: 'full'}}, {episodeTypeString: {eq: 'bonus'}}]},
  limit: EPISODES_PER_PAGE,
  sortField: 'releaseDate',
  from: 0,
})

export const readAllEpisodes = ({searchEpisodes}: AllEpisodesAnswer) => searchEpisodes?.items

export const appendToAllEpisodes = (previous: AllEpisodesAnswer, {fetchMoreResult}: {fetchMoreResult: AllEpisodesAnswer}): AllEpisodesAnswer => ({
  ...previous,
  searchEpisodes: {
    ...previous.searchEpisodes,
    items: normalizeEpisodeItemsWithFeatureName(append(readAllEpisodes(previous), readAllEpisodes(fetchMoreResult))),
  },
})

export const getNextOffset = (_answer: AllEpisodesAnswer, episodes: readonly Episode[]): Variables => ({from: episodes.length})

// ---- A season

type SeasonAnswer = {episodesBySeason?: ModelConnection<Episode> | null}

export const readSeason = ({episodesBySeason}: SeasonAnswer) => episodesBySeason?.items

export const appendToSeason = (previous: SeasonAnswer, {fetchMoreResult}: {fetchMoreResult: SeasonAnswer}): SeasonAnswer => ({
  ...previous,
  episodesBySeason: {
    ...previous.episodesBySeason,
    items: append(readSeason(previous), readSeason(fetchMoreResult)),
    nextToken: fetchMoreResult.episodesBySeason?.nextToken ?? null,
  },
})

/** Without a token the season has been read to its end: asking again would bring its first page. */
export function getNextToken({episodesBySeason}: SeasonAnswer): Variables | null {
  const nextToken = episodesBySeason?.nextToken
  return nextToken ? {nextToken} : null
}

// ---- A curated mix

export const readCuratedMix = ({getCuratedMix}: {getCuratedMix?: CuratedMix | null}): Episode[] | undefined =>
  getCuratedMix?.curatedMixEpisodes?.items?.flatMap(entry => entry.episode ?? [])

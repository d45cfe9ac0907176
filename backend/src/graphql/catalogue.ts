/*
 * Resolves the read-only catalogue: episodes, seasons, shows, genres and curated mixes. Query
 * fields look up a record by id or take a prebuilt group from `records()`, narrow it with `meets`,
 * and hand it to `list`, or to `page` where the order is already decided. The type resolvers then
 * follow ids from the parent record to its relations, so a nested query walks from one record to
 * the next on demand. Nothing here writes; the one field that depends on the caller is
 * `listeningHistory`, which reads the user from the context.
 */
import type {CuratedMix} from '../../seed/types.ts'
import {catalogue} from '../catalogue.ts'
import {type Episode, records, type Season, type Series, seriesOfMix, sortBy} from '../records.ts'
import {historyOf, type Resolvers} from './context.ts'
import {type Condition, type ListArguments, list, meets, page, passes} from './lists.ts'

/** The hard limit for lists of a show's episodes, so that clients have to paginate with `nextToken`. */
const MAX_PAGE = 50
const SEASON_PAGE = 20
const SEARCH_PAGE = 20

type Search = {filter?: Condition; sort?: {field?: string; direction?: 'asc' | 'desc'}; limit?: number; nextToken?: string; from?: number}
/**
 * Filters, then sorts, then cuts the page, in that order, because a page token is only a position
 * in the filtered and sorted result. A client must therefore repeat the same filter and sort with
 * each `nextToken`. Without a sort field the order is ascending by `id`, which keeps positions
 * stable between calls.
 */
const search = <T extends {id: string}>(items: Iterable<T>, {filter, sort, ...rest}: Search) => {
  const matching = [...items].filter(item => passes(item, filter))
  return page(sortBy(matching, sort?.field ?? 'id', sort?.direction === 'desc'), rest)
}

/**
 * A missing or null limit becomes 50, 80 becomes 50 and 10 stays 10. A limit of 0 passes through
 * and is refused by `page`.
 */
const capped = (args: ListArguments) => ({...args, limit: Math.min(args.limit ?? MAX_PAGE, MAX_PAGE)})
const episodesOf = (seriesID: string) => records().episodesOfSeries.get(seriesID) ?? []
/**
 * One shared object answers several fields, so it must not be modified.
 */
const nothing = {items: [], nextToken: null}

/**
 * Builds the join record between a show and a genre. The id is derived from both ids, so the same
 * pair gives the same id in each query, and the dates are borrowed from the show.
 */
const genreLink = (series: Series, genreID: string) => ({
  id: `${series.id}-${genreID}`,
  seriesID: series.id,
  genreID,
  createdAt: series.createdAt,
  updatedAt: series.updatedAt,
  genre: catalogue.genres.get(genreID),
  series,
})

/** The shows that have at least one of the genres, without duplicates. */
function genreLinks(genreIDs: string[]) {
  return [...records().series.values()].flatMap(series => {
    // The first requested genre that the show has wins. For a request of `a,b`, a show with both
    // genres yields a single link, for `a`; a show with neither yields an empty array, which
    // `flatMap` drops.
    const genreID = genreIDs.find(id => series.genreIDs.includes(id))
    return genreID ? [genreLink(series, genreID)] : []
  })
}

export const catalogueResolvers: Resolvers = {
  Query: {
    getEpisode: (_, {id}: {id: string}) => records().episodes.get(id),
    episodesBySeries: (_, {seriesID, releaseDate, ...args}: ListArguments & {seriesID: string; releaseDate?: Condition}) =>
      list(
        episodesOf(seriesID).filter(episode => meets(episode.releaseDate, releaseDate)),
        'releaseDate',
        capped(args),
      ),
    // The season page size is only a default: a client that asks for more than 20 gets more,
    // unlike the show lists that go through `capped`.
    episodesBySeason: (_, {seasonID, ...args}: ListArguments & {seasonID: string}) =>
      list(records().episodesOfSeason.get(seasonID) ?? [], 'releaseDate', {...args, limit: args.limit ?? SEASON_PAGE}),
    episodesBySeriesAndType: (_, {seriesID, episodeType, ...args}: ListArguments & {seriesID: string; episodeType?: Condition}) =>
      list(
        episodesOf(seriesID).filter(episode => meets(episode.episodeType, episodeType)),
        'episodeType',
        capped(args),
      ),
    searchEpisodes: (_, args: Search) => search(records().episodes.values(), {...args, limit: args.limit ?? SEARCH_PAGE}),
    getSeries: (_, {id}: {id: string}) => records().series.get(id),
    // Returns a connection rather than a record, with one item at most, and an empty one if no
    // slug matches.
    getSeriesBySlug: (_, {slug}: {slug?: string}) => page([...records().series.values()].filter(series => series.slug === slug).slice(0, 1), {}),
    seasonsBySeries: (_, {seriesID, seasonNumber, ...args}: ListArguments & {seriesID: string; seasonNumber?: Condition}) =>
      list(
        (records().seasonsOfSeries.get(seriesID) ?? []).filter(season => meets(season.seasonNumber, seasonNumber)),
        'seasonNumber',
        args,
      ),
    // Without a limit this returns all matching shows, whereas `searchEpisodes` falls back to 20.
    searchSeriess: (_, args: Search) => search(records().series.values(), args),
    // `genreID` may hold several ids separated by commas, with spaces around them. A show that
    // matches more than one still appears once.
    seriesGenresByGenre: (_, {genreID, seriesID, ...args}: ListArguments & {genreID?: string; seriesID?: Condition}) =>
      list(
        genreLinks((genreID ?? '').split(',').map(id => id.trim())).filter(link => meets(link.seriesID, seriesID)),
        'seriesID',
        args,
      ),
    getCuratedMix: (_, {id}: {id: string}) => catalogue.mixes.get(id),
  },
  Episode: {
    season: (episode: Episode) => records().seasons.get(episode.seasonID),
    series: (episode: Episode) => records().series.get(episode.seriesID),
    // `historyOf` loads the user's entries once per operation and caches them in the context, so
    // asking for this on many episodes does not read the store again. Guests get an empty list.
    listeningHistory: (episode: Episode, args: ListArguments, context) => list(historyOf(episode, context), 'updatedAt', args),
  },
  Season: {
    series: (season: Season) => records().series.get(season.seriesID),
    episodes: (season: Season, args: ListArguments) => list(records().episodesOfSeason.get(season.id) ?? [], 'releaseDate', args),
  },
  Series: {
    genres: (series: Series) =>
      page(
        series.genreIDs.map(id => genreLink(series, id)),
        {},
      ),
    hosts: (series: Series) =>
      page(
        series.hostIDs.map(id => ({host: catalogue.hosts.get(id)})),
        {},
      ),
    curatedMix: (series: Series) =>
      page(
        (records().mixesOfSeries.get(series.id) ?? []).map(curatedMix => ({curatedMix})),
        {},
      ),
    seasons: (series: Series, args: ListArguments) => list(records().seasonsOfSeries.get(series.id) ?? [], 'seasonNumber', args),
    episodes: (series: Series, args: ListArguments) => list(episodesOf(series.id), 'releaseDate', args),
    episodeReleases: (series: Series, {releaseDate, ...args}: ListArguments & {releaseDate?: Condition}) => {
      // Each episode becomes up to two releases, one per publication date. An episode with only
      // `publishDatePlus` set yields just the `-plus` entry.
      const releases = episodesOf(series.id).flatMap(episode => [
        {id: `${episode.id}-free`, episode, releaseDate: episode.publishDate, type: 'free'},
        {id: `${episode.id}-plus`, episode, releaseDate: episode.publishDatePlus, type: 'brimolaPlus'},
      ])
      return list(
        releases.filter(release => release.releaseDate !== null && meets(release.releaseDate, releaseDate)),
        'releaseDate',
        args,
      )
    },
    episodePopularity: () => nothing,
    seasonPopularity: () => nothing,
    networks: () => nothing,
    contentCollections: () => nothing,
  },
  Genre: {
    series: ({id}: {id: string}) => page(genreLinks([id]), {}),
  },
  CuratedMix: {
    // Uses `page` without sorting, so the episodes keep the order of the mix's own `episodeIDs`.
    curatedMixEpisodes: (mix: CuratedMix, args: ListArguments) =>
      page(
        mix.episodeIDs.map(id => ({id: `${mix.id}-${id}`, episodeId: id, episode: records().episodes.get(id)})),
        args,
      ),
    curatedMixSeries: (mix: CuratedMix, args: ListArguments) =>
      page(
        seriesOfMix(mix).map(id => ({curatedMixId: mix.id, seriesId: id, series: records().series.get(id)})),
        args,
      ),
  },
}

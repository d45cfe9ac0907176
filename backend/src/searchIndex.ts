/*
 * Turns the series, seasons, episodes and mixes of the catalogue into flat entries and answers
 * queries over them. Each entry pairs the hit that callers get with the normalised words that
 * queries are compared with. The entries are built and sorted by the first search that needs them,
 * then shared by later ones until a catalogue change drops them. A search picks the entries that
 * belong to the named index, removes an excluded type, and then matches words. Queries and texts
 * pass through the same normalisation, so case and accents don't matter.
 */
import type {ImageAsset} from '../seed/types.ts'
import {catalogue} from './catalogue.ts'
import {type Episode, records, type Season, type Series, seriesOfMix} from './records.ts'

// The search index of the catalogue, most popular first. Cached until the catalogue changes.

type Kind = 'series' | 'season' | 'episode' | 'curatedmix'
export type Hit = Record<string, unknown> & {objectID: string; objectType: Kind}
/**
 * Popularity, words and the two filter values stay beside the hit, so they steer the search
 * without being sent as part of it.
 */
type Entry = {hit: Hit; words: string[]; popularity: number; forKids: boolean; seriesType: string}
/**
 * Checks at run time what the Kind type only checks at compile time. A new kind has to be added to
 * both.
 */
const KINDS: Kind[] = ['series', 'season', 'episode', 'curatedmix']

let entries: Entry[] | undefined
// Only drops the entries. The next search rebuilds them, so a run of changes costs one build.
catalogue.onChange(() => {
  entries = undefined
})

/** `\p{M}`, because some scripts write vowels as combining marks. An emoji is a word too, otherwise a query of only emoji would match everything. */
export const WORD = /[\p{L}\p{M}\p{N}]+|\p{Extended_Pictographic}/gu

/**
 * Tags and entities go first, otherwise their letters would count as words. NFD then splits
 * accents from their letters, so that the next step can remove them: "Crème &amp; <b>Brûlée</b>"
 * gives "creme" and "brulee".
 */
export const wordsOf = (text: string): string[] =>
  text
    .replace(/<[^>]*>|&\w+;/g, ' ')
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase()
    .match(WORD) ?? []

/**
 * Prefers the picture 300 wide, then the first one. Without pictures the result is empty, so
 * spreading it adds no fields.
 */
function imageOf(images: ImageAsset[] | undefined) {
  const image = images?.find(({width}) => width === 300) ?? images?.[0]
  return image ? {imageUrl: image.url, imageSize: [image.width, image.height]} : {}
}

const genresOf = (series: Series | undefined) => (series?.genreIDs ?? []).map(id => catalogue.genres.get(id)?.name)

function describeShow(series: Series | undefined) {
  return {
    seriesID: series?.id,
    genres: series && genresOf(series),
    exclusive: series?.exclusive,
    exclusiveSeasons: series?.exclusiveSeasons,
    exclusiveEarlyAccessEpisodes: series?.exclusiveEarlyAccessEpisodes,
    exclusiveBonusEpisodes: series?.exclusiveBonusEpisodes,
  }
}

/**
 * Genre names become searchable along with the texts. The default popularity also applies when a
 * caller passes undefined, so an episode without its own number takes that of its series.
 */
function entryOf(
  objectType: Kind,
  objectID: string,
  series: Series | undefined,
  texts: (string | undefined)[],
  fields: object,
  popularity = series?.latestMonthlyPopularity ?? 0,
): Entry {
  return {
    hit: {objectID, objectType, ...fields},
    words: [...new Set([...texts, ...genresOf(series)].flatMap(text => wordsOf(text ?? '')))],
    popularity,
    forKids: Boolean(series?.childFriendly),
    seriesType: series?.seriesType ?? '',
  }
}

function seriesEntry(series: Series): Entry {
  return entryOf('series', series.id, series, [series.title, series.description], {
    ...describeShow(series),
    ...imageOf(series.images),
    title: {series: series.title},
    description: {series: series.description},
    descriptionPlus: {series: series.descriptionPlus},
    explicit: series.explicit,
    seasonCount: series.seasonCount,
    episodeCountFull: series.episodeCountFull,
    seriesType: series.seriesType,
  })
}

/**
 * The series title is among the words, so a query may combine it with words of the season.
 * Popularity comes from the series.
 */
function seasonEntry(season: Season): Entry {
  const series = records().series.get(season.seriesID)
  return entryOf('season', season.id, series, [season.title, season.description, series?.title], {
    ...describeShow(series),
    ...imageOf(season.images),
    seasonID: season.id,
    seasonNumber: season.seasonNumber,
    title: {series: series?.title, season: season.title},
    description: {series: series?.description, season: season.description},
    descriptionPlus: {series: series?.descriptionPlus, season: season.descriptionPlus},
    episodeCountFull: season.episodeCountFull,
  })
}

function episodeEntry(episode: Episode): Entry {
  const series = records().series.get(episode.seriesID)
  const season = records().seasons.get(episode.seasonID)
  const {duration, durationPlus, episodeNumber, episodeType, explicit, releaseDate, publishDate, publishDatePlus, mediaFeatureKeywords, media, mediaPlus} =
    episode
  // An episode without pictures of its own shows those of its series.
  const fields = {
    ...describeShow(series),
    ...imageOf(episode.images.length ? episode.images : series?.images),
    ...{duration, durationPlus, episodeNumber, episodeType, explicit, releaseDate, publishDate, publishDatePlus, mediaFeatureKeywords, media, mediaPlus},
    seasonID: episode.seasonID,
    episodeID: episode.id,
    season: season && {id: season.id, seasonNumber: season.seasonNumber},
    title: {series: series?.title, season: season?.title, episode: episode.title},
    description: {series: series?.description, season: season?.description, episode: episode.description},
    descriptionPlus: {series: series?.descriptionPlus, season: season?.descriptionPlus, episode: episode.descriptionPlus},
  }
  // The season title is in the hit but not among the searched words.
  return entryOf('episode', episode.id, series, [episode.title, episode.description, series?.title], fields, episode.latestMonthlyPopularity)
}

function mixEntry(id: string): Entry {
  const mix = catalogue.mixes.get(id)
  if (!mix) throw new Error(`There is no mix ${id}`)
  // Series that are not in the records drop out here, so the genres, titles and popularity below
  // come from known shows only.
  const shows = seriesOfMix(mix).flatMap(show => records().series.get(show) ?? [])
  const entry = entryOf('curatedmix', id, undefined, [mix.title, mix.description], {
    ...imageOf(mix.images),
    title: mix.title,
    description: mix.description,
    genres: [...new Set(shows.flatMap(show => show.genreIDs.map(genre => catalogue.genres.get(genre)?.name)))],
    episodeCountFull: mix.episodeIDs.filter(episode => records().episodes.has(episode)).length,
    seriesIDs: shows.map(show => show.id),
    seriesTitles: shows.map(show => show.title),
  })
  // Replaces the defaults that entryOf gives without a series. The most popular show counts, and
  // the 0 keeps a mix without shows from getting -Infinity. One show that isn't child friendly
  // keeps the mix out of the kids indexes.
  return {...entry, popularity: Math.max(0, ...shows.map(show => show.latestMonthlyPopularity)), forKids: shows.every(show => show.childFriendly)}
}

function build(): Entry[] {
  const {series, seasons, episodes} = records()
  const all = [
    ...[...series.values()].map(seriesEntry),
    ...[...seasons.values()].map(seasonEntry),
    ...[...episodes.values()].map(episodeEntry),
    ...[...catalogue.mixes.keys()].map(mixEntry),
  ]
  // The sort is stable, so entries of equal popularity stay in the order above: series, seasons,
  // episodes, mixes.
  return all.sort((a, b) => b.popularity - a.popularity)
}

/** Returns a filter for the entries of an index, or undefined when there is no such index. */
function indexNamed(name: string): ((entry: Entry) => boolean) | undefined {
  if (name === 'production_contents') return () => true
  // "production_kids_episode_contents" gives the kind "episode" for kids only.
  // "production_kids_contents" gives the kind "kids", which isn't in KINDS, so there is no such
  // index.
  const [, kids, kind] = /^production_(kids_)?(\w+)_contents$/.exec(name) ?? []
  return KINDS.includes(kind as Kind) ? entry => entry.hit.objectType === kind && (!kids || entry.forKids) : undefined
}

/** Parses the only filter that the application sends, which excludes a type of show. */
const excludedType = (filters = '') => /^\s*NOT\s+seriesType:"([^"]*)"/.exec(filters)?.[1]

// ---- Matching

export type Match = (typed: string, word: string) => boolean

/** Whether a word starts with the typed letters, with at most this many typos (edit distance). */
function isNear(typed: string, word: string, typos: number): boolean {
  // Letters of the word beyond the typed ones cost nothing, which makes this a prefix match.
  if (word.startsWith(typed)) return true
  if (typos === 0) return false
  if (typed[0] === word[0]) return isNear(typed.slice(1), word.slice(1), typos)
  // Two swapped neighbours count as one typo instead of two: for "podacst" and "podcast", "ac"
  // meets "ca" after "pod", and "st" is left on both sides.
  const isSwapped = typed[0] === word[1] && typed[1] === word[0]
  return (
    isNear(typed.slice(1), word, typos - 1) || // an extra letter
    isNear(typed, word.slice(1), typos - 1) || // a missing letter
    isNear(typed.slice(1), word.slice(1), typos - 1) || // a wrong letter
    (isSwapped && isNear(typed.slice(2), word.slice(2), typos - 1))
  )
}

const isPrefix: Match = (typed, word) => word.startsWith(typed)
/** The first letter has to match, and short words allow no typos, since almost any word would match them. */
const isFuzzyMatch: Match = (typed, word) => typed[0] === word[0] && isNear(typed, word, typed.length < 4 ? 0 : typed.length < 8 ? 1 : 2)

/** Finds the items that match every word of the query by prefix. Falls back to a fuzzy match when there are none. */
export function pick<One>(all: One[], query: string, wordsIn: (one: One) => string[]): {found: One[]; match: Match} {
  // A query without words gives an empty list, which every item satisfies, so all items are found.
  const typed = wordsOf(query)
  const filterBy = (match: Match) => ({match, found: all.filter(one => typed.every(part => wordsIn(one).some(word => match(part, word))))})
  const exact = filterBy(isPrefix)
  return exact.found.length > 0 ? exact : filterBy(isFuzzyMatch)
}

/** Returns undefined when there is no such index. */
export function find(indexName: string, query: string, filters?: string): {found: Hit[]; match: Match} | undefined {
  const belongs = indexNamed(indexName)
  if (!belongs) return undefined
  entries ??= build()
  // Without a filter this is undefined, which equals no seriesType, so nothing is excluded.
  const excluded = excludedType(filters)
  const inIndex = entries.filter(entry => belongs(entry) && entry.seriesType !== excluded)
  const {found, match} = pick(inIndex, query, ({words}) => words)
  // Filtering has kept the order by popularity. The hits are the cached objects themselves, so a
  // caller that changes one changes later results too.
  return {found: found.map(({hit}) => hit), match}
}

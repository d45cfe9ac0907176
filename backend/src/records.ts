/*
 * Builds one set of lookup tables from the catalogue: episodes, seasons and series by id, plus
 * groupings such as the episodes of a series or the mixes that contain it. The first call of
 * records() builds them all together and later calls share the result until the catalogue reports
 * a change. The build runs in a fixed direction: episodes are sorted first, the groups are made
 * from the sorted list, and the counts of seasons and series are taken from the groups.
 */
import type * as seed from '../seed/types.ts'
import {catalogue} from './catalogue.ts'

// The catalogue's records with computed fields and indexes. Cached until the catalogue changes.

export type Episode = seed.Episode & {hasMedia: boolean; hasMediaPlus: boolean; episodeTypeString: string}
type Counts = {episodeCount: number; episodeCountFull: number; episodeCountBonus: number; episodeCountTrailer: number}
export type Season = seed.Season & Counts
export type Series = seed.Series & Counts & {seasonCount: number; curatedMixCount: number; latestEpisodeReleaseDate: string | null}

type Records = {
  episodes: Map<string, Episode>
  seasons: Map<string, Season>
  series: Map<string, Series>
  /** Oldest first, like all lists of episodes here. */
  episodesOfSeries: Map<string, Episode[]>
  episodesOfSeason: Map<string, Episode[]>
  episodesByHistoryId: Map<string, Episode[]>
  seasonsOfSeries: Map<string, Season[]>
  mixesOfSeries: Map<string, seed.CuratedMix[]>
}

let cached: Records | undefined
// Nothing is rebuilt here, so several changes in a row cost one build at the next records() call.
// A caller that keeps an earlier result goes on seeing the old maps.
catalogue.onChange(() => {
  cached = undefined
})

export function records(): Records {
  cached ??= build()
  return cached
}

/** Sorts by a string or number field, then by id. Records without a value come last in both directions. */
export function sortBy<T extends {id: string}>(items: T[], field: string, descending = false): T[] {
  const fieldOf = (item: T) => (item as Record<string, unknown>)[field] as string | number | null | undefined
  const sign = descending ? -1 : 1
  return [...items].sort((a, b) => {
    // Undefined becomes null, so that two records without a value count as equal and are ordered
    // by id.
    const [left, right] = [fieldOf(a) ?? null, fieldOf(b) ?? null]
    if (left === right) return sign * compare(a.id, b.id)
    // This result isn't multiplied by the sign, which is what keeps missing values last when
    // descending.
    if (left === null || right === null) return left === null ? 1 : -1
    return sign * compare(left, right)
  })
}

const compare = (a: string | number, b: string | number) => (a < b ? -1 : a > b ? 1 : 0)

/**
 * Keeps the order of the input within each group, so a sorted input gives sorted groups.
 */
function groupBy<T>(items: Iterable<T>, keyOf: (item: T) => string): Map<string, T[]> {
  const groups = new Map<string, T[]>()
  for (const item of items) {
    const group = groups.get(keyOf(item))
    if (group) group.push(item)
    else groups.set(keyOf(item), [item])
  }
  return groups
}

/**
 * The suffix goes into the field names: 'Plus' gives episodeCountPlus, episodeCountPlusFull and so
 * on.
 */
function count<Suffix extends string>(episodes: Episode[], suffix: Suffix) {
  const of = (type: seed.EpisodeType) => episodes.filter(episode => episode.episodeType === type).length
  return {
    [`episodeCount${suffix}`]: episodes.length,
    [`episodeCount${suffix}Full`]: of('full'),
    [`episodeCount${suffix}Bonus`]: of('bonus'),
    [`episodeCount${suffix}Trailer`]: of('trailer'),
  } as Suffix extends '' ? Counts : Record<string, number>
}

function build(): Records {
  const served = [...catalogue.episodes.values()].map(
    (episode): Episode => ({
      ...episode,
      hasMedia: episode.media.length > 0,
      hasMediaPlus: episode.mediaPlus.length > 0,
      episodeTypeString: episode.episodeType,
    }),
  )
  const episodes = sortBy(served, 'releaseDate')
  const episodesOfSeries = groupBy(episodes, episode => episode.seriesID)
  const episodesOfSeason = groupBy(
    episodes.filter(episode => episode.seasonID !== '0'),
    episode => episode.seasonID,
  )
  const seasons = [...catalogue.seasons.values()].map((season): Season => ({...season, ...count(episodesOfSeason.get(season.id) ?? [], '')}))
  const seasonsOfSeries = groupBy(sortBy(seasons, 'seasonNumber'), season => season.seriesID)
  const mixesOfSeries = new Map<string, seed.CuratedMix[]>()
  for (const mix of catalogue.mixes.values()) {
    for (const id of seriesOfMix(mix)) mixesOfSeries.set(id, [...(mixesOfSeries.get(id) ?? []), mix])
  }
  const series = [...catalogue.series.values()].map((one): Series => {
    // Sorted by release date, so its last entry supplies latestEpisodeReleaseDate. A series
    // without episodes gets zero counts and null.
    const own = episodesOfSeries.get(one.id) ?? []
    return {
      ...one,
      ...count(own, ''),
      ...count(
        own.filter(episode => episode.hasMedia),
        'Standard',
      ),
      ...count(
        own.filter(episode => episode.hasMediaPlus),
        'Plus',
      ),
      seasonCount: seasonsOfSeries.get(one.id)?.length ?? 0,
      curatedMixCount: mixesOfSeries.get(one.id)?.length ?? 0,
      latestEpisodeReleaseDate: own.at(-1)?.releaseDate ?? null,
    }
  })
  return {
    episodes: byId(episodes),
    seasons: byId(seasons),
    series: byId(series),
    episodesOfSeries,
    episodesOfSeason,
    episodesByHistoryId: groupBy(episodes, episode => episode.historyEpisodeId),
    seasonsOfSeries,
    mixesOfSeries,
  }
}

const byId = <T extends {id: string}>(items: T[]) => new Map(items.map(item => [item.id, item]))

/** The ids of the shows in a mix, in the order of their first episode. */
export function seriesOfMix(mix: seed.CuratedMix): string[] {
  // Episodes missing from the catalogue yield an empty list, which flatMap drops. Episodes of the
  // series b, a, b give [b, a], so build() lists a mix once per series.
  return [...new Set(mix.episodeIDs.flatMap(id => catalogue.episodes.get(id)?.seriesID ?? []))]
}

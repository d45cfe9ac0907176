import type {ParentIds} from './episodeLists'
import {getEpisodeBookmark} from './progress'
import type {Episode} from './records'

// For lists with several copies of an episode.

/** Keeps the last item of each key. Keys that are whole numbers come first, in ascending order, as in any object. */
export const deduplicateByKey = <Item>(list: readonly Item[], getKey: (item: Item) => string): Item[] =>
  Object.values(Object.fromEntries(list.map(item => [getKey(item), item])))

type MaybeEpisodes<Item> = readonly (Item | null | undefined)[]

const isPresent = <Item>(item: Item | null | undefined): item is Item => Boolean(item)

/** Keeps the copy with the newest progress, in the order of `deduplicateByKey`. */
export function filterDuplicateEpisodes<Item extends Episode>(episodes: MaybeEpisodes<Item>): Item[] {
  const kept: Record<string, Item> = {}
  for (const episode of episodes.filter(isPresent)) {
    const previous = kept[episode.id]
    const previousDate = getEpisodeBookmark(previous)?.updatedAt
    const date = getEpisodeBookmark(episode)?.updatedAt
    if (!previous || (previousDate && date && date > previousDate)) kept[episode.id] = episode
  }
  return Object.values(kept)
}

type ScrubbedEpisodes<Item> = {scrubbedEpisodes: Item[]; scrubbedCompletedEpisodes: Item[]}

export function filterScrubbedEpisodesByProperty<Item extends Episode>(
  episodes: readonly Item[],
  completedEpisodes: readonly Item[],
  property: keyof Item,
  value: unknown,
): ScrubbedEpisodes<Item> {
  const matches = (episode: Item) => episode[property] === value
  return {scrubbedEpisodes: episodes.filter(matches), scrubbedCompletedEpisodes: completedEpisodes.filter(matches)}
}

/** Returns the episodes of a season, or of a show without seasons, each of them once. */
export function filterScrubbedEpisodes<Item extends Episode>({
  episodes,
  completedEpisodes,
  seriesID,
  hasSeasons,
  seasonID,
}: ParentIds & {episodes: MaybeEpisodes<Item>; completedEpisodes: MaybeEpisodes<Item>; hasSeasons?: boolean}): ScrubbedEpisodes<Item> {
  const seen = new Set<string>()
  const firstCopies = completedEpisodes.filter(isPresent).filter(({id}) => !seen.has(id) && seen.add(id))
  const [property, value] = hasSeasons ? (['seasonID', seasonID] as const) : (['seriesID', seriesID] as const)
  return filterScrubbedEpisodesByProperty(filterDuplicateEpisodes(episodes), firstCopies, property, value)
}

import type {CuratedMix, Season, Series} from '#/data/content/records'

const pluralize = (count: number, noun: string) => `${count} ${noun}${count > 1 ? 's' : ''}`

export const seriesCount = ({seasonCount, episodeCountFull}: Partial<Series>) =>
  seasonCount ? pluralize(seasonCount, 'Season') : pluralize(episodeCountFull ?? 0, 'Episode')

export const seasonCount = ({episodeCountFull, episodeCount}: Partial<Season>) => pluralize(episodeCountFull || episodeCount || 0, 'Episode')

/** Empty if the record has neither a count nor the episodes. */
export function mixCount({episodeCount, curatedMixEpisodes}: Partial<CuratedMix> & {episodeCount?: number | null}) {
  const count = episodeCount ?? curatedMixEpisodes?.items?.length
  return count === undefined ? '' : pluralize(count, 'Episode')
}

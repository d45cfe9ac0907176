import type {CuratedMix, Season, Series} from '#/data/content/records'

const countOf = (count: number, noun: string) => `${count} ${noun}${count > 1 ? 's' : ''}`

export const seriesCount = ({seasonCount, episodeCountFull}: Partial<Series>) =>
  seasonCount ? countOf(seasonCount, 'Season') : countOf(episodeCountFull ?? 0, 'Episode')

export const seasonCount = ({episodeCountFull, episodeCount}: Partial<Season>) => countOf(episodeCountFull || episodeCount || 0, 'Episode')

/** Empty when the source gives neither a number nor the episodes. */
export function mixCount({episodeCount, curatedMixEpisodes}: Partial<CuratedMix> & {episodeCount?: number | null}) {
  const count = episodeCount ?? curatedMixEpisodes?.items?.length
  return count === undefined ? '' : countOf(count, 'Episode')
}

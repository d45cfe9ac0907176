import type {Series} from '#/data/content/records'

// Always in the plural, as everywhere on the show's page.

export function getSeasonsCount({seasons}: Pick<Series, 'seasons'>): string {
  const count = seasons?.items?.length
  return count ? `${count} Seasons` : ''
}

export const getEpisodesCount = ({episodeCountFull}: Pick<Series, 'episodeCountFull'>): string => (episodeCountFull ? `${episodeCountFull} Episodes` : '')

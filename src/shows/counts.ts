import type {Series} from '#/data/content/records'

// Always plural, as on the rest of the show page.

export function getSeasonsCount({seasons}: Pick<Series, 'seasons'>): string {
  const count = seasons?.items?.length
  return count ? `${count} Seasons` : ''
}

export const getEpisodesCount = ({episodeCountFull}: Pick<Series, 'episodeCountFull'>): string => (episodeCountFull ? `${episodeCountFull} Episodes` : '')

import {decode} from '#/core/text'
import type {CuratedMix, Season} from '#/data/content/records'

/** "Season 2", or "Season 2: The Crossing" if it has its own title. */
export function getSeasonLabel({seasonNumber, title}: Pick<Season, 'seasonNumber' | 'title'>): string {
  const label = `Season ${seasonNumber}`
  return !title || title === label ? label : `${label}: ${decode(title)}`
}

export const getCuratedMixLabel = ({title}: Pick<CuratedMix, 'title'>): string => decode(title)

import {decode} from '#/core/text'
import type {CuratedMix, Season} from '#/data/content/records'

/** "Season 2", or "Season 2: The Crossing" for one with a title of its own. */
export function getSeasonLabel({seasonNumber, title}: Pick<Season, 'seasonNumber' | 'title'>): string {
  const plain = `Season ${seasonNumber}`
  return !title || title === plain ? plain : `${plain}: ${decode(title)}`
}

export const getCuratedMixLabel = ({title}: Pick<CuratedMix, 'title'>): string => decode(title)

import {formatReleaseDate, getMinutesRemaining} from '#/data/content/displayTexts'
import {EPISODE_TYPE_BONUS, SERIES_ORDER_SERIALIZED} from '#/data/content/media'
import type {Episode} from '#/data/content/records'
import {phone} from '#/platform/phone/phone'

type DetailFields =
  'duration' | 'durationPlus' | 'episodeNumber' | 'episodeType' | 'publishDate' | 'publishDatePlus' | 'releaseDate' | 'releaseDatePlus' | 'seasonNumber'

/** Everything that an episode's second line depends on, so that a list can rebuild it when the progress changes. */
export type EpisodeDetailInput = Pick<Episode, DetailFields> & {
  hasSeason: boolean
  hasBrimolaPlus: boolean
  order?: string | null
  /** 0 to 100. */
  percentageCompleted?: number | null
  /** The player's remaining minutes, which are more current than the saved progress. */
  minutesRemainingOverride?: number | null
}

/** "Season 2 • Episode 5 • 42 min Remaining". Unknown parts are left out. */
export function shapeEpisodeDetailText(o: EpisodeDetailInput): {detailText: string; percentComplete: number} {
  const {percentageCompleted, minutesRemainingOverride, hasBrimolaPlus} = o
  const date = formatReleaseDate(o, hasBrimolaPlus)
  const number = o.episodeNumber == null ? null : `Episode ${o.episodeNumber}`
  const numberOrDate = o.order === SERIES_ORDER_SERIALIZED ? number : date
  const label = o.episodeType === EPISODE_TYPE_BONUS ? ['Bonus', date] : [o.hasSeason && o.seasonNumber && `Season ${o.seasonNumber}`, numberOrDate]

  const duration = hasBrimolaPlus ? o.durationPlus : o.duration
  const position = ((percentageCompleted ?? 0) / 100) * (duration ?? 0)
  const minutes = minutesRemainingOverride || Number(getMinutesRemaining({position, duration}))
  const isStarted = Boolean(percentageCompleted || minutesRemainingOverride)
  const isPlayed = phone.os === 'android' && percentageCompleted === 100 && !minutesRemainingOverride
  const remaining = isPlayed ? 'Played' : minutes > 0 ? `${minutes} min ${isStarted ? 'Remaining' : ''}` : ''
  const detailText = [...label, remaining].filter(Boolean).join(' • ')
  return {detailText: remaining ? detailText : `${detailText} `, percentComplete: (percentageCompleted ?? 0) / 100}
}

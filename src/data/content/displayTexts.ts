import {EPISODE_TYPE_BONUS, EPISODE_TYPE_FULL, EPISODE_TYPE_TRAILER, SERIES_ORDER_SERIALIZED} from './media'
import type {Episode} from './records'

type Text = string | null | undefined
type Amount = number | null | undefined

// ---- Texts that depend on the user's tier

export const formatDescription = (description: Text, descriptionPlus: Text, isPlusUser?: boolean): string =>
  (isPlusUser && descriptionPlus) || description || descriptionPlus || ''

/** In seconds */
export const formatDuration = (duration: Amount, durationPlus: Amount, isPlusUser?: boolean): Amount =>
  (isPlusUser && durationPlus) || !duration ? durationPlus : duration

type SearchCardItem = {
  objectType?: string | null
  description?: string | null
  descriptionPlus?: string | null
  seriesTitle?: string | null
  seasonNumber?: number | null
}

export function getSearchCardDescription({item, isEntitled}: {item: SearchCardItem; isEntitled?: boolean}): string {
  const {objectType, description, descriptionPlus, seriesTitle, seasonNumber} = item
  if (objectType === 'season' && !description && !descriptionPlus) return `${seriesTitle ?? ''}: Season ${seasonNumber || ''}`
  return formatDescription(description, descriptionPlus, isEntitled)
}

// Cached, because creating a formatter is slow.
let dateFormat: Intl.DateTimeFormat | undefined

/** "Jan 5, 2024", in the device's time zone. */
export function formatDate(date: Text | number): string | null {
  const time = date ? new Date(date).getTime() : Number.NaN
  if (Number.isNaN(time)) return null
  dateFormat ??= new Intl.DateTimeFormat('en-US', {month: 'short', day: 'numeric', year: 'numeric'})
  return dateFormat.format(time)
}

/** Plus users may get an episode earlier. */
export function getReleaseDate(episode?: Partial<Episode> | null, isPlusUser?: boolean): Text {
  const plusDate = isPlusUser ? episode?.publishDatePlus || episode?.releaseDatePlus : null
  return plusDate || episode?.publishDate || episode?.releaseDate
}

export const formatReleaseDate = (episode?: Partial<Episode> | null, isPlusUser?: boolean): string | null => formatDate(getReleaseDate(episode, isPlusUser))

// ---- Durations and times, from seconds

/** "1h5m", or "1 hour 5 minutes " for screen readers. */
export function getDurationDisplay(seconds: Amount, isLong = false): string | null {
  if (!seconds || seconds < 0) return null
  const hours = Math.floor(seconds / 3600)
  const minutes = seconds < 60 ? 1 : Math.floor((seconds % 3600) / 60)
  if (!isLong) return `${hours ? `${hours}h` : ''}${minutes}m`
  return `${hours ? `${hours} ${hours > 1 ? 'hours' : 'hour'} ` : ''}${minutes} ${minutes > 1 ? 'minutes' : 'minute'} `
}

/** "62:05": minutes only, no hours. */
export const formatTimeForPlayer = (seconds: Amount = 0): string =>
  `${Math.floor((seconds ?? 0) / 60)}:${String(Math.floor((seconds ?? 0) % 60)).padStart(2, '0')}`

type PlayerTrackTimes = {timeElapsed: string; timeRemaining: string}

export function getPlayerTrackTimes({position, duration}: {position: Amount; duration: Amount}): PlayerTrackTimes {
  const total = Math.ceil(duration ?? 0)
  const elapsed = Math.min(Math.max(Math.floor(position ?? 0), 0), total)
  return {timeElapsed: formatTimeForPlayer(elapsed), timeRemaining: formatTimeForPlayer(total - elapsed)}
}

export const getMinutesRemaining = (times: {position: Amount; duration: Amount}): string => getPlayerTrackTimes(times).timeRemaining.slice(0, -3)

export const getRemainingDurationDisplayForAccessibility = ({percentageCompleted, duration}: {percentageCompleted: Amount; duration: Amount}): string =>
  `${getMinutesRemaining({position: ((percentageCompleted ?? 0) / 100) * (duration ?? 0), duration})} minutes`

// ---- Season and episode labels

/** "Season 2: Episode 5", or "S2:E5". */
export function getSeasonEpisodeNumberDisplay({
  episode,
  shortLabels = false,
  bulletSeparator = false,
}: {
  episode?: Partial<Episode> | null
  shortLabels?: boolean
  bulletSeparator?: boolean
}): string {
  if (episode?.episodeNumber == null) return ''
  const separator = bulletSeparator ? '•' : ':'
  const seasonNumber = episode.season?.seasonNumber
  const season = seasonNumber ? (shortLabels ? `S${seasonNumber}${separator}` : `Season ${seasonNumber}${separator} `) : ''
  return season + (shortLabels ? 'E' : 'Episode ') + episode.episodeNumber
}

const getEpisodeNumberDisplay = (episode?: Partial<Episode> | null, isShort = false): string =>
  episode?.episodeNumber ? (isShort ? 'E' : 'Episode ') + episode.episodeNumber : ''

/** Returns the number of a full episode in a serialized show, otherwise the release date. */
export function getEpisodeMetadata({
  episode,
  isPlusUser,
  isSerialized,
  shortLabels = false,
  excludeSeason = false,
  bulletSeparator = false,
  isCuratedMix = false,
}: {
  episode?: Partial<Episode> | null
  isPlusUser?: boolean
  isSerialized?: boolean
  shortLabels?: boolean
  excludeSeason?: boolean
  bulletSeparator?: boolean
  isCuratedMix?: boolean
}): string | null {
  const label = excludeSeason ? getEpisodeNumberDisplay(episode, shortLabels) : getSeasonEpisodeNumberDisplay({episode, shortLabels, bulletSeparator})
  const isInOrder = isSerialized || episode?.series?.order === SERIES_ORDER_SERIALIZED
  const showsLabel = label && isInOrder && episode?.episodeType === EPISODE_TYPE_FULL && !isCuratedMix
  return showsLabel ? label : formatReleaseDate(episode, isPlusUser)
}

/** The line under the track's title on Android: the episode's number or date, and the show. */
export function generateAndroidSubtitle({
  seriesTitle,
  isSerialized,
  hasSeasons,
  episodeNumber,
  seasonNumber,
  releaseDate,
  episodeType,
}: {
  seriesTitle?: string | null
  isSerialized?: boolean
  hasSeasons?: boolean
  episodeNumber?: number | null
  seasonNumber?: number | null
  releaseDate?: string | null
  episodeType?: string | null
} = {}): string {
  const numbered = (prefix: string, number: Amount) => (number == null ? null : `${prefix}${number}`)
  const join = (parts: Text[], separator: string) => parts.filter(Boolean).join(separator)

  let label: Text
  if (!isSerialized || episodeType === EPISODE_TYPE_BONUS) label = formatDate(releaseDate)
  else if (hasSeasons) label = join([numbered('S', seasonNumber), numbered('E', episodeNumber)], '•')
  else label = numbered('Ep. ', episodeNumber)
  return join([label, seriesTitle], ' | ')
}

// ---- Badges and counts

export const getBadgeText = (episodeType?: string | null): 'trailer' | 'bonus' | null =>
  episodeType === EPISODE_TYPE_TRAILER || episodeType === EPISODE_TYPE_BONUS ? episodeType : null

export function formatListenerCount(count: Amount): string | null {
  if (!count) return null
  if (count < 1000) return 'Trending'
  return count < 1_000_000 ? `${Math.floor(count / 1000)}K Listeners` : `${Math.floor(count / 1_000_000)}M Listeners`
}

export {capitalize as capitalizeFirstLetter} from '#/core/text'

const FILE_SIZE_UNITS: Record<string, {short: string; long: string} | undefined> = {
  b: {short: 'B', long: 'bytes'},
  kb: {short: 'KB', long: 'kilobytes'},
  mb: {short: 'MB', long: 'megabytes'},
  gb: {short: 'GB', long: 'gigabytes'},
}
export const getFileSizeSuffix = (unit: string, isLong = false): string => FILE_SIZE_UNITS[unit]?.[isLong ? 'long' : 'short'] ?? ''

const MEGABYTE = 1024 ** 2
const GIGABYTE = 1024 ** 3

/** In whole gigabytes or megabytes; anything smaller is 0. */
export function formatFileSize(bytes: number, isLong = false): string {
  if (bytes > GIGABYTE) return `${Math.round(bytes / GIGABYTE)} ${getFileSizeSuffix('gb', isLong)}`
  return `${bytes > MEGABYTE ? Math.round(bytes / MEGABYTE) : 0} ${getFileSizeSuffix('mb', isLong)}`
}

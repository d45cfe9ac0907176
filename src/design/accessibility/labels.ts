import {decode} from '#/core/text'
import {formatDuration, formatReleaseDate, getDurationDisplay} from '#/data/content/displayTexts'
import {getSeriesDescription, type PromoBadgeConfig} from '#/data/content/exclusivity'
import {getHasSeasons} from '#/data/content/media'
import type {CuratedMix, Episode, Season, Series} from '#/data/content/records'

/** Titles contain HTML entities, which a screen reader would read out. */
const joinPresent = (parts: unknown[], separator = ', ') => decode(parts.filter(Boolean).join(separator))

const episodeCount = (count?: number | null) => (count && count > 0 ? `${count} episodes` : '')

export const generateSeriesAccessibilityLabel = ({series}: {series?: Series | null}): string =>
  series ? joinPresent([series.title, getHasSeasons(series) ? `${series.seasonCount} seasons` : episodeCount(series.episodeCountFull)]) : ''

export function generateSeasonAccessibilityLabel({season}: {season?: Season | null}): string {
  if (!season) return ''
  const count = episodeCount(season.episodeCountFull)
  return joinPresent([season.title, season.series?.title]) + (count && `, ${count}`)
}

export function generateEpisodeAccessibilityLabel({episode, isEntitled}: {episode?: Episode | null; isEntitled?: boolean}): string {
  if (!episode) return ''
  const duration = getDurationDisplay(formatDuration(episode.duration, episode.durationPlus, isEntitled), true)
  return joinPresent([episode.title, episode.series?.title, formatReleaseDate(episode, isEntitled), duration])
}

export const generateCuratedMixAccessibilityLabel = ({curatedMix}: {curatedMix?: CuratedMix | null}): string =>
  curatedMix ? joinPresent(['Editorial Playlist', curatedMix.title]) : ''

type PromoRow = {
  series?: Series | null
  seasonCountDisplay?: string | null
  episodeCountDisplay?: string | null
  promoBadgeConfig?: PromoBadgeConfig
  isEntitled?: boolean
}

export function generatePromoRowAccessibilityLabel({series, seasonCountDisplay, episodeCountDisplay, promoBadgeConfig, isEntitled}: PromoRow): string {
  if (!series) return ''
  const counts = joinPresent([seasonCountDisplay, episodeCountDisplay], ' , ')
  const description = isEntitled ? null : getSeriesDescription({series, promoBadgeConfig})
  return description ? `${description}, ${counts}` : counts
}

type EpisodeBadges = {hasAtmosContent?: boolean; hasVideo?: boolean; explicit?: boolean | null}

export function generateEpisodeCardMetaDataAccessibilitylabel({hasAtmosContent, hasVideo, explicit}: EpisodeBadges): string {
  const badges = joinPresent([hasAtmosContent && 'Atmos', hasVideo && 'Video', explicit && 'Explicit'])
  // The trailing comma makes the screen reader pause before what follows.
  return badges && `${badges},  `
}

type PlayPause = {
  isPlaying?: boolean
  durationDisplayAccessibility?: string | null
  isEpisodeCompleted?: boolean
  exclusive?: boolean | null
  isEntitled?: boolean
}

export function generatePlayPauseButtonAccessibilitylabel(button: PlayPause): string {
  if (button.exclusive && !button.isEntitled) return 'Play with Brimola Plus'
  const action = button.isEpisodeCompleted ? 'Replay' : button.isPlaying ? 'Pause' : 'Play'
  return `${action} remaining ${button.durationDisplayAccessibility ?? ''}`
}

export const generateSeasonListAccessibilityLabel = ({items}: {items?: Season[] | null}): string =>
  (items ?? []).map(({seasonNumber, title}) => `Season ${seasonNumber} ${decode(title)}, `).join('')

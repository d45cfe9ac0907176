import {error} from '#/core/logger/logger'
import type {Episode, MediaAsset, MediaUrl, Series} from './records'

export const MEDIA_TYPE = {AUDIO: 'audio', ATMOS: 'atmos', VIDEO: 'video'} as const
export type MediaType = (typeof MEDIA_TYPE)[keyof typeof MEDIA_TYPE]

/** Types of content in search results */
export const ITEM_TYPES = {SERIES: 'series', SEASON: 'season', EPISODE: 'episode', MEDIA: 'media', CURATED_MIX: 'curatedmix'} as const
export type ItemType = (typeof ITEM_TYPES)[keyof typeof ITEM_TYPES]

/** Cards that open a video, for plus users or for all users */
export const ACTION_TYPES = {MEDIA_PLUS: 'hero_media_plus', MEDIA_FREE: 'hero_media_free'} as const
/** Where a row of cards comes from. */
export const SHELF_SOURCE_TYPES = {PERSONALIZED: 'personalized', DYNAMIC: 'dynamic', EDITORIAL: 'editorial'} as const
export const DISCOVERY_ROW_TYPES = {ROW: 'ROW', LIST: 'LIST'} as const

export const EPISODE_TYPE_FULL = 'full'
export const EPISODE_TYPE_TRAILER = 'trailer'
export const EPISODE_TYPE_BONUS = 'bonus'

/** A serialized show is played from the first episode on, any other show from the newest. */
export const SERIES_ORDER_SERIALIZED = 'serialized'
export const SERIES_ORDER_NON_SERIALIZED = 'non_serialized'
export const SERIES_FREQUENCY_DAILY = 'daily'

/** Downloads and their files go through the download engine. */
export const enablePenthera = true

type Mime = 'video/mp4' | 'application/x-mpegurl' | 'audio/mpeg'

/** The stream chosen for an episode. */
type MediaSelection = Omit<MediaUrl, 'url'> & {url: string; isAtmosTrack?: boolean; mime?: Mime | null}

export const isMp4Url = (url?: string | null): boolean => Boolean(url?.endsWith('.mp4'))

export function getMimeTypeFromUrl(url?: string | null): Mime | null {
  if (!url) return null
  if (isMp4Url(url)) return 'video/mp4'
  return url.endsWith('.m3u8') ? 'application/x-mpegurl' : 'audio/mpeg'
}

export const getMediaTypeFromMimeType = (mime?: string | null): 'audio' | 'video' =>
  mime === 'video/mp4' || mime === 'application/x-mpegurl' ? 'video' : 'audio'

/** Returns the streams with this feature; without one, plain audio. */
function streams(feed: MediaAsset[] | null | undefined, feature?: 'atmos' | 'video'): (MediaUrl & {url: string})[] {
  return (feed ?? []).flatMap(({url: stream}) => (stream?.url && (stream.featureName || undefined) === feature ? [{...stream, url: stream.url}] : []))
}

const plainAudio = (stream?: MediaUrl & {url: string}): MediaSelection | null =>
  stream ? {...stream, featureName: null, isAtmosTrack: false, mime: 'audio/mpeg'} : null

/** Selects the stream to play. Only plus users get the plus feed, with Dolby Atmos and video. */
export function getMediaUrl({
  episode,
  isBrimolaPlus = false,
  mediaType = MEDIA_TYPE.AUDIO,
}: {
  episode?: Partial<Episode> | null
  isBrimolaPlus?: boolean
  mediaType?: MediaType
}): MediaSelection | null {
  const free = plainAudio(streams(episode?.media)[0])
  if (!isBrimolaPlus) return mediaType === MEDIA_TYPE.AUDIO ? free : null

  const adFree = plainAudio(streams(episode?.mediaPlus)[0])
  if (!free && !adFree) {
    error('Episode has no URLs', {id: episode?.id, title: episode?.title})
    return null
  }
  if (mediaType === MEDIA_TYPE.ATMOS) {
    const atmos = streams(episode?.mediaPlus, 'atmos')[0]
    if (atmos) return {...atmos, isAtmosTrack: true}
  }
  if (mediaType === MEDIA_TYPE.VIDEO) {
    const video = streams(episode?.mediaPlus, 'video')[0]
    return video ? {...video, mime: getMimeTypeFromUrl(video.url)} : null
  }
  if (!adFree) error('BrimolaPlus user missing ad-free episode:', {id: episode?.id, title: episode?.title})
  return adFree ?? free
}

/** Dolby Atmos only counts if no plain audio is listed after it. */
export function episodeHasAtmosTrack({episode, isBrimolaPlus}: {episode?: Partial<Episode> | null; isBrimolaPlus?: boolean}): boolean {
  if (!isBrimolaPlus) return false
  const features = (episode?.mediaPlus ?? []).map(({url}) => url?.featureName || '')
  return features.lastIndexOf('atmos') > features.lastIndexOf('')
}

export function getAudioMediaType({
  atmosDisabledForSession,
  isAtmosEnabled,
  spatialAudioEnabled,
}: {
  atmosDisabledForSession?: boolean
  isAtmosEnabled?: boolean
  spatialAudioEnabled?: boolean
}): {type: 'atmos' | 'audio'} {
  return {type: !atmosDisabledForSession && isAtmosEnabled && spatialAudioEnabled ? MEDIA_TYPE.ATMOS : MEDIA_TYPE.AUDIO}
}

export const episodeHasVideo = ({episode}: {episode?: Partial<Episode> | null}): boolean =>
  Boolean(episode?.mediaFeatureKeywords?.includes('video') || episode?.mediaPlus?.some(({url}) => url?.featureName === 'video'))

/** Whether only plus users can play the episode. */
export function isEpisodeExclusive({episode}: {episode?: Partial<Episode> | null}): boolean {
  const inPlusFeed = Boolean(episode?.mediaPlus?.[0]?.url?.url || episode?.hasMediaPlus)
  const inFreeFeed = Boolean(episode?.media?.[0]?.url?.url || episode?.hasMedia)
  return inPlusFeed && !inFreeFeed
}

export const filterExclusiveEpisodes = <Item extends {duration?: number | null}>(episodes?: readonly Item[] | null): Item[] =>
  (episodes ?? []).filter(({duration}) => (duration ?? 0) > 0)

export const getHasSeasons = (series?: Partial<Series> | null): boolean => (series?.seasonCount ?? 0) > 0

/** Positions an icon in the corner of a video that is scaled to fit into the box ("contain"). */
export function calculateBottomRightOffsets({
  videoWidth,
  videoHeight,
  boxWidth,
  boxHeight,
  iconWidth,
  iconHeight,
}: {
  videoWidth: number
  videoHeight: number
  boxWidth: number
  boxHeight: number
  iconWidth: number
  iconHeight: number
}): {bottom: number; right: number} {
  const ratio = videoWidth / videoHeight
  const fillsWidth = ratio > boxWidth / boxHeight
  const shownWidth = fillsWidth ? boxWidth : boxHeight * ratio
  const shownHeight = fillsWidth ? boxWidth / ratio : boxHeight
  return {bottom: (boxHeight - shownHeight) / 2 + iconHeight / 2, right: (boxWidth - shownWidth) / 2 + iconWidth / 2}
}

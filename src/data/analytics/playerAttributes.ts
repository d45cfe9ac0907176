import {errorText, trace, warn} from '#/core/logger/logger'
import {getMediaUrl, MEDIA_TYPE} from '#/data/content/media'
import type {Customer, DownloadedEpisodeItem, Series} from '#/data/content/records'
import {hasBrimolaPlus} from '#/data/content/tier'
import {SCREEN_PLAYER} from '#/data/screens'
import type {AudioPlayerState, HeartbeatIntervals} from '#/data/store/slices/audioPlayer'
import {CarPlay} from '#/platform/carplay/carplay'
import type {AppState} from '#/platform/phone/contract'
import {phone} from '#/platform/phone/phone'
import {PlayerControl} from '#/platform/player/playerControl'
import {EVENTS, type EventName} from './events'

type PlayerSnapshot = {
  state: AudioPlayerState
  appState: AppState
  currentScreen: string | null
  customer: Customer
  downloadedEpisodes?: DownloadedEpisodeItem[]
  event: EventName
  isCasting?: boolean
  isAirplay?: boolean
  isAndroidAuto?: boolean
  playbackContinuous?: boolean | null
}

/** The names of a show's genres, separated by commas. */
export const getShowTypes = (genres: Series['genres']): string => (genres?.items ?? []).flatMap(({genre}) => (genre ? [genre.name] : [])).join(',')

function getPlayerType({appState, currentScreen, isCasting, isAirplay, isAndroidAuto}: PlayerSnapshot): string {
  if (isAndroidAuto) return 'Android Auto'
  if (isCasting) return 'chromecast'
  if (isAirplay) return 'airplay'
  if (phone.os === 'ios' && CarPlay.connected) return 'carplay'
  if (appState !== 'active') return 'background'
  return currentScreen === SCREEN_PLAYER ? 'full-screen player' : 'mini-player'
}

function getPlaybackContext({state, appState, currentScreen}: PlayerSnapshot, hasVideo: boolean): string {
  const {displayVideo, presentationMode} = state
  const isAway = Boolean(presentationMode) && presentationMode !== 'inline'
  const isWatching = hasVideo && displayVideo && currentScreen === SCREEN_PLAYER && (appState === 'active' || isAway)
  return isWatching ? presentationMode || 'inline' : 'audio'
}

function describePlayback(snapshot: PlayerSnapshot) {
  const {state, event, customer, currentScreen, downloadedEpisodes = [], playbackContinuous} = snapshot
  const episode = state.currentEpisode
  const series = episode?.series
  const isPlus = hasBrimolaPlus(customer)

  const freeUrl = episode?.media?.[0]?.url?.url
  const plusUrl = episode?.mediaPlus?.[0]?.url?.url
  const video = episode ? getMediaUrl({episode, isBrimolaPlus: isPlus, mediaType: MEDIA_TYPE.VIDEO}) : null
  const isPlusStream = isPlus && Boolean(plusUrl || video)
  const url = isPlusStream ? video?.url || plusUrl : freeUrl

  return {
    content_asset_filename: url?.split('/').pop() ?? '',
    content_duration: (isPlusStream && episode?.durationPlus) || episode?.duration,
    content_type: state.isAtmosTrack ? 'Dolby Atmos' : 'Stereo',
    episode_exclusive: Boolean((plusUrl && !freeUrl) || video),
    episode_id: episode?.id,
    history_episode_id: episode?.historyEpisodeId,
    episode_number: episode?.episodeNumber,
    episode_publish_date: isPlusStream ? episode?.publishDatePlus : episode?.publishDate,
    episode_title: episode?.title,
    episode_type: episode?.episodeType,
    frequency: series?.frequency,
    media_player: 'theoplayer',
    media_player_version: PlayerControl.getPlayer()?._playerVersion.version,
    media_type: video ? 'video' : 'audio',
    order: series?.order,
    percent_complete: event === EVENTS.PLAYER_END ? 100 : state.percentageCompleted,
    play_on_auto_advance: playbackContinuous,
    playback_context: getPlaybackContext(snapshot, Boolean(video)),
    playback_speed: state.speed,
    player_type: getPlayerType(snapshot),
    playhead_start_position: state.playheadStartPosition,
    screen_name: currentScreen,
    season_id: episode?.season?.id,
    season_number: episode?.season?.seasonNumber || 0,
    seasonality: series?.seasonality,
    series_id: episode?.seriesID,
    series_title: series?.title,
    show_ad_free_available: Boolean(series?.adFreeEpisodesAvailable),
    show_exclusive_bonus: Boolean(series?.exclusiveBonusEpisodes),
    show_exclusive_early_access: Boolean(series?.exclusiveEarlyAccessEpisodes),
    show_exclusive_seasons: Boolean(series?.exclusiveSeasons),
    show_exclusive_series: Boolean(series?.exclusive),
    show_types: getShowTypes(series?.genres),
    spatial_audio: state.spatialAudioEnabled,
    stream_type: downloadedEpisodes.some(({episodeData}) => episodeData.episode.id === episode?.id) ? 'Downloaded' : 'Streamed',
    ...(event === EVENTS.PLAYER_PLAY && {active_subscriber: isPlus}),
    ...(event === EVENTS.PLAYER_PLAYING && {last_series_id: series?.id, last_series_title: series?.title}),
  }
}

type PlayerEventAttributes = ReturnType<typeof describePlayback>

/** Properties of a player event: the episode, the show, and how the user is playing it. */
export function getDefaultPlayerAttributes(snapshot: PlayerSnapshot): PlayerEventAttributes | undefined {
  try {
    return describePlayback(snapshot)
  } catch (failure) {
    warn(`getDefaultPlayerAttributes for ${snapshot.event} `, {error: errorText(failure)})
    return undefined
  }
}

/** Adds a reported percentage. */
export function updateHeartbeatRounded(percentage: number, heartbeats: HeartbeatIntervals): HeartbeatIntervals {
  trace(`[updateHeartbeatRounded] Heartbeat tracked for ${percentage}%`)
  return {...heartbeats, [percentage]: Date.now()}
}

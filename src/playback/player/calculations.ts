import {useMemo} from 'react'
import {deviceInfo} from '#/core/deviceInfo'
import {debug, trace} from '#/core/logger/logger'
import {AVPlayerEvents, ERROR_AUDIO_HOST_401, ERROR_INTERNET_OFFLINE, ERROR_OTHER, type PlaybackErrorCode, type SleepTimerValue} from '#/core/names/player'
import {getSorting, stableSort} from '#/core/values'
import {useAppSelector} from '#/data/store/hooks'
import {serverNow} from '#/platform/clock/clock'
import {phone} from '#/platform/phone/phone'
import type {Quality} from '#/platform/player/contract'
import {SKIP_SECONDS} from '#/platform/player/timeSteps'

const MINUTE_MS = 60_000

// ---- Sleep timer. Expirations are in milliseconds of server time, which also advances while the phone sleeps; null when the timer is off.

export function calculateSleepTimer(sleepTimerValue: SleepTimerValue): {sleepTimerValue: SleepTimerValue; sleepTimerExpiration: number | null} {
  if (!Number.isInteger(sleepTimerValue)) {
    debug(`Set sleep timer: ${sleepTimerValue}`)
    return {sleepTimerValue, sleepTimerExpiration: null}
  }
  const sleepTimerExpiration = serverNow() + Number(sleepTimerValue) * MINUTE_MS
  debug(`Set sleep time expiration: ${sleepTimerValue} minutes ${new Date(sleepTimerExpiration).toISOString()}`)
  return {sleepTimerValue, sleepTimerExpiration}
}

export const hasSleepTimerExpired = (expiration: number | null): boolean => Boolean(expiration) && serverNow() >= Number(expiration)

/** "4:05" */
export function calculateSleepTimeRemaining(expiration: number | null): string {
  const seconds = Math.ceil(Math.max(0, (expiration ?? 0) - serverNow()) / 1000)
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`
}

export const getSessionExpirationDate = (): number => serverNow() + 5 * MINUTE_MS

// ---- Positions, in seconds

export const getPosition = (percentageCompleted: number, duration: number): number => (percentageCompleted / 100) * duration

export const getSkipAheadPosition = ({duration, position, seconds = SKIP_SECONDS.forward}: {duration: number; position: number; seconds?: number}): number =>
  Math.min(position + seconds, duration)

export const getSkipBackPosition = ({position, seconds = SKIP_SECONDS.back}: {position: number; seconds?: number}): number => Math.max(position - seconds, 0)

export const roundProgress = (percentage: number): number => Math.round(percentage * 100) / 100

// ---- Speeds

export type SpeedItem = {id: string; label: string; value: number}

export function usePlaybackSpeeds(speed?: number): SpeedItem[] {
  const configured = useAppSelector(state => state.config.audioplayer_playback_speeds)
  return useMemo(() => {
    const speeds = configured.length ? configured : speed ? [speed] : []
    return speeds.map(value => ({id: `${value}`, label: value === 1 ? '1x (Normal)' : `${value}x`, value}))
  }, [configured, speed])
}

/** Continues with the first speed after the last one. */
export const getNextSpeed = (playbackSpeeds: readonly number[] | null | undefined, speed: number): number =>
  playbackSpeeds?.[playbackSpeeds.indexOf(speed) + 1] ?? playbackSpeeds?.[0] ?? 1

// ---- The queue

export const removeItemFromPlaylist = <Item extends {id: string}>(playlist: readonly Item[], id: string): Item[] => playlist.filter(item => item.id !== id)

/** `order` lists the ids. */
export const reorderPlaylist = <Item extends {id: string}>(playlist: readonly Item[], order: readonly string[]): Item[] =>
  order.flatMap(id => playlist.find(item => item.id === id) ?? [])

// ---- Choosing between download and stream

/** Prefers the download, unless online with a Dolby Atmos stream: downloads are never in Atmos. */
export const handleMediaUrl = <Path extends string | null | undefined, Url extends string | null | undefined>({
  downloadedEpisodePath,
  networkUrl,
  hasAtmosTrack,
  isConnected,
}: {
  downloadedEpisodePath: Path
  networkUrl: Url
  hasAtmosTrack: boolean
  isConnected: boolean | null
}): Path | Url => (downloadedEpisodePath && (!isConnected || !hasAtmosTrack) ? downloadedEpisodePath : networkUrl)

// ---- Errors and states of the player

type PlaybackError = {error?: string; message?: string}

/** The player only describes what went wrong, in the words of the phone's own player. */
export function getPlaybackError({error, message = ''}: PlaybackError = {}): PlaybackErrorCode {
  if (phone.os === 'android') return message.includes('Response code: 401') ? ERROR_AUDIO_HOST_401 : ERROR_OTHER
  const text = error ?? message
  if (text.includes('The operation couldn’t be completed. (NSURLErrorDomain error -1013.)')) return ERROR_AUDIO_HOST_401
  return text.includes('The Internet connection appears to be offline.') ? ERROR_INTERNET_OFFLINE : ERROR_OTHER
}

/** Whether the podcast's host has refused the request as unauthorized. */
export const is401ErrorFromAudioHost = (failure?: PlaybackError): boolean => getPlaybackError(failure) === ERROR_AUDIO_HOST_401

const STATE_TEXTS: Readonly<Record<string, string>> = {
  [AVPlayerEvents.Loading]: 'LOADING',
  [AVPlayerEvents.None]: 'NONE',
  [AVPlayerEvents.Paused]: 'PAUSED',
  [AVPlayerEvents.Playing]: 'PLAYING',
  [AVPlayerEvents.Ready]: 'READY',
  [AVPlayerEvents.Stopped]: 'STOPPED',
  [AVPlayerEvents.Buffering]: 'BUFFERING',
  [AVPlayerEvents.Ended]: 'ENDED',
  [AVPlayerEvents.Error]: 'ERROR',
  [AVPlayerEvents.PlaybackActiveTrackChanged]: 'PLAYBACK ACTIVE TRACK CHANGED',
  [AVPlayerEvents.Play]: 'PLAY',
}
export const playbackStateText = (state: string): string => STATE_TEXTS[state] ?? `UNKNOWN: ${state}`

// ---- Buffer and qualities

/** True when playback has reached the end of the buffer and the episode is not fully buffered. */
export function haveCaughtUpWithBuffer({position, duration, buffered}: {position?: number; duration?: number; buffered?: number}): boolean {
  if (position == null || duration == null || buffered == null) return false
  const isWholeEpisodeBuffered = Math.abs(duration - buffered) <= 1
  return !isWholeEpisodeBuffered && Math.abs(buffered - position) <= 5
}

export const kilobits = ({bandwidth}: Quality) => Math.round(bandwidth / 1000)

/** Sorted by bandwidth, lowest first. */
export function sortAvailableQualities({track = []}: {track?: readonly Partial<Quality>[]}): Quality[] {
  const playable = track.flatMap(({uid, bandwidth}) => (uid !== undefined && bandwidth ? [{uid, bandwidth}] : []))
  const qualities = stableSort(playable, getSorting('asc', 'bandwidth'))
  if (qualities.length > 0) trace(`[ABR] - Available Qualities ${qualities.map(quality => `${kilobits(quality)}, `).join('')}(kbps)`)
  return qualities
}

export function getClosestQuality(availableQualities: readonly Quality[] | null | undefined, preferredMidBitrate: number): Quality | undefined {
  const distance = ({bandwidth}: Quality) => Math.abs(bandwidth - preferredMidBitrate)
  return availableQualities?.reduce<Quality | undefined>(
    (closest, quality) => (closest && distance(closest) <= distance(quality) ? closest : quality),
    undefined,
  )
}

// ---- Height of the video area, in points

export function getPlayerPortraitHeight(): number {
  const {height} = deviceInfo
  if (height < 550) return height / 5
  return height < 685 ? height / 3 : height / 2.4
}

export const getPlayerLandscapeHeight = (): number => deviceInfo.width

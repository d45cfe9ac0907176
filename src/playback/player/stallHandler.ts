import {trace, warn} from '#/core/logger/logger'
import type {PlayerEpisode} from '#/data/content/records'
import type {AppAction, AppDispatch, AsyncAction} from '#/data/store/rootReducer'
import type {NetInfoState} from '#/data/store/slices/netInfo'
import {networkUnstableStereoDowngradeAlert} from '#/design/alerts'
import {PlayerControl} from '#/platform/player/playerControl'
import {haveCaughtUpWithBuffer} from './calculations'
import type {EpisodeToLoad} from './loading'
import {getOrigin} from './queue'

type Stall = {
  dispatch: AppDispatch
  isAtmosTrack: boolean
  /** Stalls of this episode since the last seek. */
  caughtUpWithBufferCount: number
  networkType: NetInfoState['networkType']
  details: NetInfoState['details']
  currentEpisode: PlayerEpisode
  setCurrentEpisode(episode: EpisodeToLoad): AsyncAction<Promise<boolean | null>>
  setCaughtUpWithBufferCount(count: number): AppAction
  setIntentionallyPaused(intentionallyPaused: boolean): AppAction
}

/**
 * iOS pauses a stream that has used up its buffer and leaves it so. Plays on when that was the reason; the second time, a
 * Dolby Atmos stream makes way for the smaller stereo one.
 */
export async function onPausedDueToBuffering(stall: Stall): Promise<void> {
  const {dispatch, isAtmosTrack, caughtUpWithBufferCount, networkType, details} = stall
  if (!haveCaughtUpWithBuffer(PlayerControl.getProgress())) {
    dispatch(stall.setIntentionallyPaused(false))
    return
  }
  const {isConnectionExpensive = 'unknown', cellularGeneration = 'unknown'} = {...details}
  warn('[Playback] Player paused without user direction, playback caught up to buffer', {
    isAtmosTrack: String(isAtmosTrack),
    networkType: String(networkType),
    isConnectionExpensive: String(isConnectionExpensive),
    cellularGeneration: String(cellularGeneration ?? 'unknown'),
  })
  if (!isAtmosTrack || caughtUpWithBufferCount !== 1) {
    dispatch(stall.setCaughtUpWithBufferCount(caughtUpWithBufferCount + 1))
    await PlayerControl.play()
    return
  }
  trace('[Playback] Disabling Atmos for current session')
  networkUnstableStereoDowngradeAlert()
  const {currentEpisode: episode} = stall
  await dispatch(stall.setCurrentEpisode({episode, autoPlayOnLoad: true, startLoadNewTrack: true, atmosDisabledForSession: true, ...dispatch(getOrigin())}))
}

import {trace, warn} from '#/core/logger/logger'
import type {AppThunk} from '#/data/store/rootReducer'
import {setCaughtUpWithBufferCount} from '#/data/store/slices/audioPlayer'
import {networkUnstableStereoDowngradeAlert} from '#/design/alerts'
import {phone} from '#/platform/phone/phone'
import {PlayerControl} from '#/platform/player/playerControl'
import {haveCaughtUpWithBuffer} from './calculations'
import {reloadEpisode} from './reload'

/**
 * Call when playback has stopped because the buffer is empty. The player resumes by itself, but on iOS the second time since the last seek, it falls
 * back from Dolby Atmos to the smaller stereo stream.
 */
export const onPausedDueToBuffering = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  if (phone.os !== 'ios' || !haveCaughtUpWithBuffer(PlayerControl.getProgress())) return
  const {audioPlayer, netInfo} = getState()
  const {isAtmosTrack, caughtUpWithBufferCount} = audioPlayer
  const {isConnectionExpensive, cellularGeneration} = {...netInfo.details}
  warn('[Playback] Player paused without user direction, playback caught up to buffer', {
    isAtmosTrack: String(isAtmosTrack),
    networkType: String(netInfo.networkType),
    isConnectionExpensive: String(isConnectionExpensive ?? 'unknown'),
    cellularGeneration: String(cellularGeneration ?? 'unknown'),
  })
  dispatch(setCaughtUpWithBufferCount(caughtUpWithBufferCount + 1))
  if (!isAtmosTrack || caughtUpWithBufferCount !== 1) return
  trace('[Playback] Disabling Atmos for current session')
  networkUnstableStereoDowngradeAlert()
  await dispatch(reloadEpisode({autoPlayOnLoad: true, atmosDisabledForSession: true}))
}

import {trace, warn} from '#/core/logger/logger'
import type {AppThunk} from '#/data/store/rootReducer'
import {setCaughtUpWithBufferCount} from '#/data/store/slices/audioPlayer'
import {networkUnstableStereoDowngradeAlert} from '#/design/alerts'
import {phone} from '#/platform/phone/phone'
import {PlayerControl} from '#/platform/player/playerControl'
import {haveCaughtUpWithBuffer} from './calculations'
import {reloadEpisode} from './reload'

/** iOS pauses a stream whose buffer is empty and does not resume it. That looks like a pause from outside the app. */
export const isPausedDueToBuffering = () => phone.os === 'ios' && haveCaughtUpWithBuffer(PlayerControl.getProgress())

/** Resumes playback; the second time since the last seek, it falls back from Dolby Atmos to the smaller stereo stream. */
export const onPausedDueToBuffering = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const {audioPlayer, netInfo} = getState()
  const {isAtmosTrack, caughtUpWithBufferCount} = audioPlayer
  const {isConnectionExpensive, cellularGeneration} = {...netInfo.details}
  warn('[Playback] Player paused without user direction, playback caught up to buffer', {
    isAtmosTrack: String(isAtmosTrack),
    networkType: String(netInfo.networkType),
    isConnectionExpensive: String(isConnectionExpensive ?? 'unknown'),
    cellularGeneration: String(cellularGeneration ?? 'unknown'),
  })
  if (!isAtmosTrack || caughtUpWithBufferCount !== 1) {
    dispatch(setCaughtUpWithBufferCount(caughtUpWithBufferCount + 1))
    await PlayerControl.play()
    return
  }
  trace('[Playback] Disabling Atmos for current session')
  networkUnstableStereoDowngradeAlert()
  await dispatch(reloadEpisode({autoPlayOnLoad: true, atmosDisabledForSession: true}))
}

import {createVideoPlayer, type VideoPlayer} from 'expo-video'
import type {Off} from '../contract'
import {SKIP_SECONDS} from './timeSteps'

let player: VideoPlayer | undefined

/** The singleton episode player. It outlives all views. */
export function episodePlayer(): VideoPlayer {
  if (player) return player
  player = createVideoPlayer(null, {seekForwardIncrement: SKIP_SECONDS.forward, seekBackwardIncrement: SKIP_SECONDS.back})
  player.staysActiveInBackground = true
  player.showNowPlayingNotification = true
  player.preservesPitch = true
  player.keepScreenOnWhilePlaying = false
  return player
}

/** Removes the paused episode from the lock screen while a video uses that. Returns a function that restores it. */
export function lendLockScreen(): Off {
  const episode = episodePlayer()
  episode.showNowPlayingNotification = false
  return () => {
    episode.showNowPlayingNotification = episode.status !== 'idle' // otherwise an empty player still shows its last track there
  }
}

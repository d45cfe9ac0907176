import {createVideoPlayer, type VideoPlayer} from 'expo-video'
import type {Off} from '../contract'
import {SKIP_SECONDS} from './timeSteps'

let player: VideoPlayer | undefined

/** The one player of episodes, alive outside every view. */
export function episodePlayer(): VideoPlayer {
  if (player) return player
  player = createVideoPlayer(null, {seekForwardIncrement: SKIP_SECONDS.forward, seekBackwardIncrement: SKIP_SECONDS.back})
  player.staysActiveInBackground = true
  player.showNowPlayingNotification = true
  player.preservesPitch = true
  player.keepScreenOnWhilePlaying = false
  return player
}

/** Takes the waiting episode from the lock screen, whose buttons belong to a film meanwhile. */
export function lendLockScreen(): Off {
  const waiting = episodePlayer()
  waiting.showNowPlayingNotification = false
  return () => {
    waiting.showNowPlayingNotification = waiting.status !== 'idle' // an empty player would still show its last track there
  }
}

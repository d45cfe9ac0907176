import type {PlayerControlModule, Track, TrackRequest} from '#/platform/player/contract'
import {PlayerControl} from '#/platform/player/playerControl'

// Thin wrapper around the native player module for everything except the player's own view. Callers handle errors.

export const play = () => PlayerControl.play()
export const pause = () => PlayerControl.pause()
export const seek = (to: {seekToTime: number}) => PlayerControl.seek(to)
export const reset = () => PlayerControl.reset()
export const clearSource = () => PlayerControl.clearSource()
export const createTrack = (track: TrackRequest) => PlayerControl.createTrack(track)
export const load = ({track, autoPlayOnLoad}: {track: Track; autoPlayOnLoad?: boolean}) => PlayerControl.load({track, shouldPauseOnLoad: !autoPlayOnLoad})
export const getCurrentSourceUrl = () => PlayerControl.getCurrentSourceUrl()

/** In seconds, read synchronously; 0 when unknown. */
export const getProgress = () => PlayerControl.getProgress().position
export const getDuration = () => PlayerControl.getDuration()

/** 1 is normal. */
export const getPlaybackSpeed = () => PlayerControl.getPlaybackSpeed()
export const setPlaybackSpeed = (to: {speed: number}) => PlayerControl.setPlaybackSpeed(to)
/** 0 to 1. */
export const setVolume = (to: {volume: number}) => PlayerControl.setVolume(to)

export const setLanguage: PlayerControlModule['setLanguage'] = to => PlayerControl.setLanguage(to)

export const fullScreen = () => PlayerControl.fullScreen()
export const minimize = () => PlayerControl.minimize()
export const enterPictureInPicture = () => PlayerControl.enterPictureInPicture()
export const setKeepScreenOn = (on: boolean) => PlayerControl.setKeepScreenOn(on)

/** Passed by the player's own view once its client is ready. */
export type PlayerOptions = Parameters<PlayerControlModule['setup']>[0]

export const setup = (options: PlayerOptions) => PlayerControl.setup(options)

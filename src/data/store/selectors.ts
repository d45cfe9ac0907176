import {hasBrimolaPlus} from '#/data/content/tier'
import type {RootState} from './rootReducer'

// Questions that many places ask of the store, each with its one answer. Components: useAppSelector(isOnline).

/** The listener has the plus tier. False also until the customer record is known; `useIsEntitled` is the same for components. */
export const isPlus = ({customer}: Pick<RootState, 'customer'>): boolean => hasBrimolaPlus(customer.customer)

// A network that is too slow to be used ("forced offline") counts as none. Before the first report the device is neither online nor offline.
export const isOnline = ({netInfo}: Pick<RootState, 'netInfo'>): boolean => netInfo.isConnectedAndInternetReachable === true && !netInfo.isForcedOffline
export const isOffline = ({netInfo}: Pick<RootState, 'netInfo'>): boolean => netInfo.isOffline || netInfo.isForcedOffline

/** Somebody may be looking: at the phone, or at the car's screen while the phone is locked. */
export const isInView = ({screen, carplay, media}: Pick<RootState, 'screen' | 'carplay' | 'media'>): boolean =>
  screen.appState === 'active' || carplay.connected || media.hasAttachedToAndroidAuto

type Playing = Pick<RootState, 'audioPlayer' | 'chromecast'>

/** Whether the device that plays stands still: a connected receiver, else the phone, which a car only steers. */
export const isPaused = ({audioPlayer, chromecast}: Playing): boolean => (chromecast.connected ? chromecast.paused : audioPlayer.paused)

/** The episode in the player, playing or not. */
export const isCurrentEpisode = ({audioPlayer}: Pick<RootState, 'audioPlayer'>, episodeID?: string | null): boolean =>
  Boolean(episodeID) && audioPlayer.currentEpisode?.id === episodeID

/** Whether the listener hears this episode now, on whichever device. */
export const isEpisodePlaying = (state: Playing, episodeID?: string | null): boolean => isCurrentEpisode(state, episodeID) && !isPaused(state)

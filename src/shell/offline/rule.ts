import {
  SCREEN_EPISODE,
  SCREEN_LIBRARY_DOWNLOADS,
  SCREEN_PLAYER,
  SCREEN_SETTINGS_AD_CONSENT,
  SCREEN_SETTINGS_MAIN,
  SCREEN_SETTINGS_MY_ACCOUNT,
} from '#/data/screens'
import type {RootState} from '#/data/store/rootReducer'
import {isDownloaded} from '#/data/store/selectors'

const SCREENS_THAT_WORK_OFFLINE: (string | null)[] = [
  SCREEN_LIBRARY_DOWNLOADS,
  SCREEN_PLAYER,
  SCREEN_EPISODE,
  SCREEN_SETTINGS_MAIN,
  SCREEN_SETTINGS_MY_ACCOUNT,
  SCREEN_SETTINGS_AD_CONSENT,
]

/** Whether to show the offline notice on the current screen. */
export function shouldDisplayOfflineModal(state: RootState): boolean {
  const {currentScreen, previousScreen} = state.screen
  if (!state.netInfo.isOfflineBuffered || !state.customer.customer.user) return false
  // The customer record alone is not enough: it is also set during the sign-up, and when an expired session leads to the welcome screen.
  if (!state.startup.showAuthenticatedNavigationStack) return false

  if (currentScreen === SCREEN_PLAYER && previousScreen !== SCREEN_LIBRARY_DOWNLOADS) {
    return !isDownloaded(state, state.audioPlayer.currentEpisode?.id)
  }
  return !SCREENS_THAT_WORK_OFFLINE.includes(currentScreen)
}

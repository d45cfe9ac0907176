import {showNotice} from '#/data/modal/notices'
import {updateSettings} from '#/data/settings/settingsStore'
import type {AppThunk} from '#/data/store/rootReducer'
import {isInCar, isPhonePlaying} from '#/data/store/selectors'
import {setRestrictedBatteryEpisodeID} from '#/data/store/slices/audioPlayer'
import {phone} from '#/platform/phone/phone'

/** Warns once per user that Dolby Atmos uses more mobile data. */
const handleAtmosFirstPlay = (): AppThunk<boolean> => (dispatch, getState) => {
  const {audioPlayer, netInfo, settings} = getState()
  const {hasShownAtmosWarning} = settings.settings
  if (!audioPlayer.isAtmosTrack || netInfo.networkType !== 'cellular' || hasShownAtmosWarning?.data) return false
  dispatch(showNotice('atmosWarning'))
  void dispatch(updateSettings({settingsToUpdate: {hasShownAtmosWarning: {...hasShownAtmosWarning, data: true}}, shouldNetworkUpdate: false}))
  return true
}

/** Warns once per episode when Android's battery settings would stop playback in the background. */
const warnOfRestrictedBattery = (): AppThunk<boolean> => (dispatch, getState) => {
  const {isRestrictedBattery, restrictedBatteryWarningEpisodeID, currentEpisode} = getState().audioPlayer
  if (phone.os !== 'android' || !isRestrictedBattery || restrictedBatteryWarningEpisodeID !== currentEpisode?.id) return false
  dispatch(showNotice('restrictedBattery'))
  dispatch(setRestrictedBatteryEpisodeID({restrictedBatteryWarningEpisodeID: ''}))
  return true
}

/**
 * Shows a warning instead of playing, if one is due, and returns true; the next press on play then plays. Skipped while the app is already
 * playing, in the background or in a car: the user would only notice that nothing plays.
 */
export const warnBeforeFirstPlay = (): AppThunk<boolean> => (dispatch, getState) => {
  if (isPhonePlaying(getState()) || isInCar(getState()) || getState().screen.appState !== 'active') return false
  return dispatch(handleAtmosFirstPlay()) || dispatch(warnOfRestrictedBattery())
}

import {showNotice} from '#/data/modal/notices'
import {updateSettings} from '#/data/settings/settingsStore'
import type {AsyncAction} from '#/data/store/rootReducer'
import {isInCar, isPhonePlaying} from '#/data/store/selectors'
import {setRestrictedBatteryEpisodeID} from '#/data/store/slices/audioPlayer'
import {phone} from '#/platform/phone/phone'

/** Shown once to a listener, before Dolby Atmos uses up mobile data. */
const handleAtmosFirstPlay = (): AsyncAction<boolean> => (dispatch, getState) => {
  const {audioPlayer, netInfo, settings} = getState()
  const {hasShownAtmosWarning} = settings.settings
  if (!audioPlayer.isAtmosTrack || netInfo.networkType !== 'cellular' || hasShownAtmosWarning?.data) return false
  dispatch(showNotice('atmosWarning'))
  void dispatch(updateSettings({settingsToUpdate: {hasShownAtmosWarning: {...hasShownAtmosWarning, data: true}}, shouldNetworkUpdate: false}))
  return true
}

/** Shown once for each episode while Android would stop it in the background. */
const warnOfRestrictedBattery = (): AsyncAction<boolean> => (dispatch, getState) => {
  const {isRestrictedBattery, restrictedBatteryWarningEpisodeID, currentEpisode} = getState().audioPlayer
  if (phone.os !== 'android' || !isRestrictedBattery || restrictedBatteryWarningEpisodeID !== currentEpisode?.id) return false
  dispatch(showNotice('restrictedBattery'))
  dispatch(setRestrictedBatteryEpisodeID({restrictedBatteryWarningEpisodeID: ''}))
  return true
}

/**
 * True when the listener is told something first; the next press then plays. Who does not look at the phone would only hear nothing, and
 * whoever listens already listens on.
 */
export const holdBackFirstPlay = (): AsyncAction<boolean> => (dispatch, getState) => {
  if (isPhonePlaying(getState()) || isInCar(getState()) || getState().screen.appState !== 'active') return false
  return dispatch(handleAtmosFirstPlay()) || dispatch(warnOfRestrictedBattery())
}

import {showNotice} from '#/core/modal/notices'
import type {AsyncAction} from '#/data/store/rootReducer'
import {AUDIOPLAYER_PAUSE, setRestrictedBatteryEpisodeID} from '#/data/store/slices/audioPlayer'
import {phone} from '#/platform/phone/phone'
import {updateSettings} from '#/settings/settingsStore'
import {pause} from './commands'

/** Shown once to a listener, before Dolby Atmos uses up mobile data. */
const handleAtmosFirstPlay = (): AsyncAction<boolean> => (dispatch, getState) => {
  const {netInfo, settings} = getState()
  const {hasShownAtmosWarning} = settings.settings
  if (netInfo.networkType !== 'cellular' || hasShownAtmosWarning?.data) return false
  dispatch(showNotice('atmosWarning'))
  void dispatch(updateSettings({settingsToUpdate: {hasShownAtmosWarning: {...hasShownAtmosWarning, data: true}}, shouldNetworkUpdate: false}))
  return true
}

/** True when the listener is told something first; the next press then plays. */
export const holdBackFirstPlay = (): AsyncAction<Promise<boolean>> => async (dispatch, getState) => {
  const {isAtmosTrack, isRestrictedBattery, restrictedBatteryWarningEpisodeID, currentEpisode} = getState().audioPlayer
  if (isAtmosTrack && dispatch(handleAtmosFirstPlay())) {
    await dispatch(pause())
    return true
  }
  if (phone.os !== 'android' || !isRestrictedBattery || restrictedBatteryWarningEpisodeID !== currentEpisode?.id) return false
  dispatch(showNotice('restrictedBattery'))
  dispatch(setRestrictedBatteryEpisodeID({restrictedBatteryWarningEpisodeID: ''}))
  dispatch({type: AUDIOPLAYER_PAUSE})
  return true
}

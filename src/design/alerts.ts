import {alerts} from '#/platform/alerts/alerts'

type OnPress = () => void

const CANCEL = {text: 'Cancel', style: 'cancel'} as const
// Without the "cancel" style, platforms show it like "Confirm".
const PLAIN_CANCEL = {text: 'Cancel', onPress: () => {}}

export const contentNotAvailableAlert = (onPress: OnPress) =>
  alerts.show('Content Not Available', 'Sorry, this content is not available right now.', [{text: 'OK', onPress}])

export const deleteDownloadsAlert = (onPress: OnPress) =>
  alerts.show('Are you sure?', 'This will delete all stored episodes. Are you sure you want to proceed?', [{text: 'Confirm', onPress}, PLAIN_CANCEL])

export const clearCacheAlert = (onPress: OnPress) =>
  alerts.show('Are you sure?', 'Clearing cache will delete temporary app files stored on your device.', [{text: 'Confirm', onPress}, PLAIN_CANCEL])

export const logoutAlert = (onPress: OnPress) => alerts.show('Log Out', 'Are you sure you want to log out?', [{text: 'Log Out', onPress}, CANCEL])

export const signinResetRequiredAlert = (onPress: OnPress) =>
  alerts.show('Reset Password', 'For security purposes you must reset your password to proceed.', [{text: 'OK', onPress}, CANCEL])

export const playbackErrorAlert = (onPress?: OnPress) =>
  alerts.show('Playback Error', "Sorry, we're unable to play this episode right now. Please try again.", [{text: 'OK', onPress}])

export const trailerNotAvailableAlert = () => alerts.show('Trailer Not Available', 'Sorry, this trailer is not available right now.', [{text: 'OK'}])

export const alexaSigninAlert = () => alerts.show('Please Log In', 'The link will open once you have logged in.', [{text: 'OK'}])

export const networkUnstableStereoDowngradeAlert = () =>
  alerts.show('Network Unstable', 'Audio quality adjusted to stereo for reliable playback during unstable connections.', [{text: 'Dismiss'}])

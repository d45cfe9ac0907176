import {deviceInfo} from '#/core/deviceInfo'

/** Keeps the toolbar at the top of a screen clear of the phone's status bar. */
export function getHeaderIconsMarginTop(): number {
  if (deviceInfo.platform === 'android') return 26
  return deviceInfo.isIphoneXOrAbove ? 55 : 41
}

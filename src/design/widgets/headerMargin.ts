import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {deviceInfo} from '#/core/deviceInfo'

/** Keeps the toolbar at the top of a screen clear of the phone's status bar. */
export function getHeaderIconsMarginTop(): number {
  if (deviceInfo.platform === 'android') return 26
  return deviceInfo.isIphoneXOrAbove ? 55 : 41
}

/** The same for a field, which is higher than the toolbar's icons and would reach under the status bar of newer iPhones. */
export function useFieldMargin(): number {
  const {top} = useSafeAreaInsets()
  return Math.max(getHeaderIconsMarginTop(), deviceInfo.platform === 'ios' ? top + 8 : 0)
}

/** The same at the top of a `Modal`: on Android its window begins above the status bar, the application's screens below it. */
export function useModalHeaderMargin(): number {
  const {top} = useSafeAreaInsets()
  return getHeaderIconsMarginTop() + (deviceInfo.platform === 'android' ? top : 0)
}

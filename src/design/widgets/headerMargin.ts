import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {deviceInfo} from '#/core/deviceInfo'

/** Top margin of a screen's toolbar, below the status bar. */
export function getHeaderIconsMarginTop(): number {
  if (deviceInfo.platform === 'android') return 26
  return deviceInfo.isIphoneXOrAbove ? 55 : 41
}

/** Top margin of a text field, which is taller than the toolbar's icons and would reach under the status bar of newer iPhones. */
export function useFieldMargin(): number {
  const {top} = useSafeAreaInsets()
  return Math.max(getHeaderIconsMarginTop(), deviceInfo.platform === 'ios' ? top + 8 : 0)
}

/** Top margin in a `Modal`: on Android its window starts behind the status bar, while screens start below it. */
export function useModalHeaderMargin(): number {
  const {top} = useSafeAreaInsets()
  return getHeaderIconsMarginTop() + (deviceInfo.platform === 'android' ? top : 0)
}

import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {phone} from '#/platform/phone/phone'

/** The safe area inset at the bottom of a screen. 0 on Android, where the whole app is laid out above the navigation bar. */
export function useBottomInset(): number {
  const {bottom} = useSafeAreaInsets()
  return phone.os === 'ios' ? bottom : 0
}

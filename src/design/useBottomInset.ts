import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {phone} from '#/platform/phone/phone'

/** What the system's bar covers of a screen's lower end. On Android the whole application stands clear of it already. */
export function useBottomInset(): number {
  const {bottom} = useSafeAreaInsets()
  return phone.os === 'ios' ? bottom : 0
}

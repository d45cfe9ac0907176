import {useIsFocused} from '@react-navigation/native'
import {useEffect} from 'react'
import {phone} from '#/platform/phone/phone'

/** While something is on its way that leaving could not undo, the phone's back key does nothing on this screen. */
export function useNoWayBack(isBusy: boolean) {
  const isHeld = useIsFocused() && isBusy
  useEffect(() => (isHeld ? phone.onBack(() => true) : undefined), [isHeld])
}

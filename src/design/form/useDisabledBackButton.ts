import {useIsFocused} from '@react-navigation/native'
import {useEffect} from 'react'
import {phone} from '#/platform/phone/phone'

/** Disables Android's back button on this screen while a request runs that cannot be cancelled. */
export function useDisabledBackButton(isBusy: boolean) {
  const isBlocked = useIsFocused() && isBusy
  useEffect(() => (isBlocked ? phone.onBack(() => true) : undefined), [isBlocked])
}

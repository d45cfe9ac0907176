import {useEffect} from 'react'
import {phone} from '#/platform/phone/phone'

/** While something is on its way that leaving could not undo, the phone's back key does nothing. */
export function useNoWayBack(isBusy: boolean) {
  useEffect(() => (isBusy ? phone.onBack(() => true) : undefined), [isBusy])
}

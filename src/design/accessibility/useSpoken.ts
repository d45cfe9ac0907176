import {useEffect} from 'react'
import {phone} from '#/platform/phone/phone'

/** Says why something has appeared. Browsers read an alert out by its role; phones want to be told. */
export function useSpoken(alert?: string | null | false) {
  useEffect(() => {
    if (alert && typeof document === 'undefined') phone.announce(alert)
  }, [alert])
}

import {useEffect} from 'react'
import {phone} from '#/platform/phone/phone'

/** Browsers read an alert out by its role; phones want to be told. */
export function speak(alert: string) {
  if (typeof document === 'undefined') phone.announce(alert)
}

/** Says why something has appeared. */
export function useSpoken(alert?: string | null | false) {
  useEffect(() => {
    if (alert) speak(alert)
  }, [alert])
}

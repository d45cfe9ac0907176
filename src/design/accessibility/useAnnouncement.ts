import {useEffect} from 'react'
import {phone} from '#/platform/phone/phone'

/** Has the screen reader read out an alert. No-op in browsers, which announce `role="alert"` by themselves. */
export function announce(alert: string) {
  if (typeof document === 'undefined') phone.announce(alert)
}

/** Announces an alert when it appears or changes. */
export function useAnnouncement(alert?: string | null | false) {
  useEffect(() => {
    if (alert) announce(alert)
  }, [alert])
}

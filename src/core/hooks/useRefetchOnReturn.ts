import {useEffect, useEffectEvent} from 'react'
import {hasPassed} from '#/platform/clock/clock'
import {phone} from '#/platform/phone/phone'

const LONG_ABSENCE_MS = 10 * 60_000
/** For the user's progress, which may have changed on another device. */
export const SHORT_ABSENCE_MS = 30_000

/** Calls `refetch` when the user returns to the app after so long that the data on the screen may be stale. */
export function useRefetchOnReturn(refetch: () => unknown, absenceMs = LONG_ABSENCE_MS) {
  const onReturn = useEffectEvent(refetch)
  useEffect(() => {
    let leftAt: number | null = null
    return phone.onAppState(state => {
      if (state !== 'active') {
        leftAt ??= Date.now()
        return
      }
      if (leftAt !== null && hasPassed(absenceMs, leftAt)) onReturn()
      leftAt = null
    })
  }, [absenceMs])
}

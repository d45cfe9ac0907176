import {useEffect, useEffectEvent} from 'react'
import {hasPassed} from '#/platform/clock/clock'
import {phone} from '#/platform/phone/phone'

const LONG_ABSENCE_MS = 10 * 60_000

/** Calls `refetch` when the user returns to the app after so long that the data on the screen may be stale. */
export function useRefetchOnReturn(refetch: () => unknown) {
  const onReturn = useEffectEvent(refetch)
  useEffect(() => {
    let leftAt: number | null = null
    return phone.onAppState(state => {
      if (state !== 'active') {
        leftAt ??= Date.now()
        return
      }
      if (leftAt !== null && hasPassed(LONG_ABSENCE_MS, leftAt)) onReturn()
      leftAt = null
    })
  }, [])
}

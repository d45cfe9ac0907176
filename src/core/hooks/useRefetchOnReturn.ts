import {useEffect, useEffectEvent} from 'react'
import {hasPassed} from '#/platform/clock/clock'
import {phone} from '#/platform/phone/phone'

const LONG_ABSENCE_MS = 10 * 60_000

/** Runs when the listener comes back to the application after so long that what stands on the screen may be out of date. */
export function useRefetchOnReturn(run: () => unknown) {
  const onReturn = useEffectEvent(run)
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

import {useEffect, useState} from 'react'
import {network} from '../network/network'

/** A picture that could not be had is asked for again when a lost network is back: `retry` counts these times, as a part of its key. */
export function useRetries(address: string | undefined) {
  const [missing, setMissing] = useState<string>()
  const [retry, setRetry] = useState(0)
  const isMissing = missing !== undefined && missing === address

  useEffect(() => {
    if (!isMissing) return
    let isLost = false
    return network.onReport(({isInternetReachable}) => {
      if (isInternetReachable && isLost) {
        setMissing(undefined)
        setRetry(count => count + 1)
      }
      isLost ||= isInternetReachable === false
    })
  }, [isMissing])

  return {retry, onMissing: () => setMissing(address)}
}

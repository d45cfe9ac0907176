import {useEffect, useState} from 'react'
import {afterPaint} from '#/core/afterPaint'

/** Returns false until the component's first render is on the screen. Use it to defer what the first frame doesn't need. */
export function useIsPainted(): boolean {
  const [isPainted, setIsPainted] = useState(false)
  useEffect(() => afterPaint(() => setIsPainted(true)), [])
  return isPainted
}
